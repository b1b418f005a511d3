// The host's gadgets that are operated without typing a value.
#pragma once

#include "host/dialogs/gadget.h"

namespace host {

class Separator final : public Gadget {
 public:
  void Paint(Surface& surface, const Look& look) override;

 private:
  Size ContentSize() override { return {0, 5}; }
};

// A gadget that shows a text which code can replace.
class Labelled : public Gadget {
 public:
  // `padding` is how much wider than its text the gadget is.
  Labelled(String label, int padding) : label_(std::move(label)), padding_(padding) {}

  String Text() const override { return label_; }
  GeData Value() const override { return label_; }
  bool SetValue(const GeData& value) override;

 private:
  Size ContentSize() override { return {LabelWidth(label_) + padding_, ControlHeight()}; }

  String label_;
  int padding_;
};

class StaticText final : public Labelled {
 public:
  explicit StaticText(String text) : Labelled(std::move(text), 2 * kTextInset) {}
  void Paint(Surface& surface, const Look& look) override;
};

class Heading final : public Labelled {
 public:
  Heading() : Labelled({}, 0) {}
  void Paint(Surface& surface, const Look& look) override;

 private:
  Size ContentSize() override { return {0, ControlHeight() + 2}; }
};

// An explanation in a form, set back from the labels.
class Note final : public Labelled {
 public:
  explicit Note(String text) : Labelled(std::move(text), 2 * kTextInset) {}
  void Paint(Surface& surface, const Look& look) override;
};

class Button final : public Labelled {
 public:
  explicit Button(String text) : Labelled(std::move(text), 6 * kTextInset) {}
  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
};

class Checkbox final : public Labelled {
 public:
  explicit Checkbox(String text) : Labelled(std::move(text), 2 * kTextInset + kBoxRoom) {}
  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  GeData Value() const override { return checked_; }
  bool SetValue(const GeData& value) override;

 private:
  static constexpr int kBoxRoom = 20;
  bool checked_ = false;
};

// A click opens the colour chooser.
class ColourField final : public Gadget {
 public:
  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  GeData Value() const override { return colour_; }
  bool SetValue(const GeData& value) override;

 private:
  Size ContentSize() override { return {2 * ControlHeight(), ControlHeight()}; }

  Vector colour_;
};

// A click opens its choices as a popup menu.
class ComboBox final : public Gadget {
 public:
  explicit ComboBox(bool type_ahead) : type_ahead_(type_ahead) {}

  void AddChoice(std::int32_t id, const String& text);
  void ClearChoices() { choices_.clear(); }
  Menu Choices() const override { return choices_; }

  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  bool TakesFocus() const override { return true; }
  void FocusChanged(bool) override { typed_.clear(); }
  GeData Value() const override { return chosen_; }
  bool SetValue(const GeData& value) override;
  String Text() const override;

 private:
  Size ContentSize() override;
  void Choose(std::int32_t id);
  void Step(int direction);
  void TypeAhead(const String& text);

  bool type_ahead_;
  Menu choices_;
  std::int32_t chosen_ = 0;
  std::string typed_;
};

// A number within a range. It is an int32 or a float, whichever was set last.
class RangedNumber {
 public:
  void SetRange(const NumberRange& range);
  const NumberRange& Range() const { return range_; }
  // NaN counts as 0. Returns false if the value is not numeric.
  bool Assign(const GeData& value);
  // Keeps the type. Returns whether the number changed.
  bool MoveTo(double number);
  double Number() const { return number_; }
  GeData Value() const;

 private:
  NumberRange range_;
  double number_ = 0;
  bool is_integer_ = true;
};

class Slider final : public Gadget {
 public:
  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  GeData Value() const override { return number_.Value(); }
  bool SetValue(const GeData& value) override { return number_.Assign(value); }
  void SetRange(const NumberRange& range) override { number_.SetRange(range); }

 private:
  Size ContentSize() override { return {3 * ControlHeight(), ControlHeight()}; }
  Rect Track() const;
  bool MoveKnobTo(PixelPoint screen);

  RangedNumber number_;
};

// Shown in place of a value by a gadget that stands for several.
inline constexpr char kMixedText[] = "Mixed";

}  // namespace host
