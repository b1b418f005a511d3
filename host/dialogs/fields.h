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

// Takes what was typed at Enter or when it loses the focus. A text that is no number is dropped.
class NumberField final : public Field {
 public:
  explicit NumberField(bool arrows) : arrows_(arrows) { ShowNumber(); }

  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  void FocusChanged(bool focused) override;
  GeData Value() const override { return number_.Value(); }
  bool SetValue(const GeData& value) override;
  void SetRange(const NumberRange& range) override { number_.SetRange(range); }

 private:
  Rect TextBox() const override;
  void Edited() override { typing_ = true; }
  void ShowNumber();
  void Commit();
  void Step(int direction);
  void MoveTo(double number);

  bool arrows_;
  bool typing_ = false;  // the text is not yet taken
  RangedNumber number_;
};

}  // namespace host
