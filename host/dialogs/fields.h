// The host's gadgets that the user types into.
#pragma once

#include <string>
#include <vector>

#include "host/dialogs/controls.h"

namespace host {

// One line of text with a caret and a selection.
class Field : public Gadget {
 public:
  void SetCaret(int position);

  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  bool TakesFocus() const override { return true; }
  void FocusChanged(bool focused) override;
  String Text() const override { return Between(0, Length()); }

 protected:
  explicit Field(String placeholder = {}) : placeholder_(std::move(placeholder)) {}

  // Puts the caret at the end, unless the text is the one already shown.
  void Show(const String& text);
  virtual Rect TextBox() const { return Place().Inset(kTextInset + 2, 0); }
  // The user changed the text.
  virtual void Edited() = 0;

 private:
  Size ContentSize() override { return {3 * ControlHeight(), ControlHeight()}; }
  int Length() const { return static_cast<int>(characters_.size()); }
  String Between(int first, int end) const;
  // Where the character at `index` starts, in the window.
  int XOf(int index) const;
  int IndexAt(PixelPoint screen) const;
  void Press(const InputMessage& input);
  bool MoveCaret(const InputMessage& key);
  bool Shortcut(std::int32_t key);
  void ReplaceSelection(const String& text);
  void Insert(const String& text);

  String placeholder_;
  std::vector<std::string> characters_;  // one code point each
  int caret_ = 0;
  int anchor_ = 0;
};

// Sends its command at every change.
class TextField final : public Field {
 public:
  explicit TextField(String placeholder) : Field(std::move(placeholder)) {}

  bool Input(const InputMessage& input) override;
  GeData Value() const override { return Text(); }
  bool SetValue(const GeData& value) override;

 private:
  void Edited() override { SendCommand(); }
};

// Takes what was typed at Enter or when it loses the focus; Escape drops it.
class CommittingField : public Field {
 public:
  bool Input(const InputMessage& input) override;
  void FocusChanged(bool focused) override;

 protected:
  // Replaces what was typed by the value's text.
  void Revert();
  // After the value was set from code. The same value again leaves half-typed text alone.
  void Update(bool changed);
  void Commit();

 private:
  virtual String ValueText() const = 0;
  // Returns false for a text that states no value.
  virtual bool Take(const String& text) = 0;
  void Edited() override { typing_ = true; }

  bool typing_ = false;
};

class ParameterTextField final : public CommittingField {
 public:
  GeData Value() const override { return value_; }
  bool SetValue(const GeData& value) override;

 private:
  String ValueText() const override { return value_; }
  bool Take(const String& text) override;

  String value_;
};

// How many of the units that the user reads make a value of 1.
double UnitsPerValue(NumberFormat format);

class NumberField final : public CommittingField {
 public:
  explicit NumberField(bool arrows) : arrows_(arrows) { Revert(); }

  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  GeData Value() const override { return number_.Value(); }
  bool SetValue(const GeData& value) override;
  void SetRange(const NumberRange& range) override { number_.SetRange(range); }

 private:
  Rect TextBox() const override;
  String ValueText() const override;
  bool Take(const String& text) override;
  void Step(int direction);

  bool arrows_;
  RangedNumber number_;
};

}  // namespace host
