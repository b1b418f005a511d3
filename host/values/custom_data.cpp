/*
 * Keeps a table of custom data types and wraps each of their records in a value that allocates,
 * copies, loads, saves and frees it through the type's instance. Each value with a record shares
 * ownership of its registration, so the instance outlives the table entry while such values exist.
 * A value without a record carries its file form instead.
 */
#include "host/values/custom_data.h"

#include <map>

#include "host/pictures/gradient.h"
#include "host/plugins/guard.h"
#include "host/plugins/registry.h"
#include "host/system/faults.h"

namespace host {
namespace {

using DataTypes = std::map<std::int32_t, std::shared_ptr<const CustomDataTypeRegistration>>;

DataTypes HostDataTypes() {
  CustomDataTypeRegistration gradient = {.name = "Gradient", .instance = MakeGradientDataType()};
  return {
      {kGradientDataType, std::make_shared<const CustomDataTypeRegistration>(std::move(gradient))}};
}

DataTypes& TheDataTypes() {
  static DataTypes types = HostDataTypes();
  return types;
}

}  // namespace

bool RegisterCustomDataTypePlugin(CustomDataTypeRegistration registration) {
  const bool has_instance = registration.instance != nullptr;
  // The id is read before the registration is moved into the table, and only if there is an
  // instance to ask.
  const std::int32_t id = has_instance ? registration.instance->GetId() : 0;
  if (!AcceptRegistration(registration.name, id, has_instance && !TheDataTypes().contains(id))) {
    return false;
  }
  TheDataTypes()[id] = std::make_shared<const CustomDataTypeRegistration>(std::move(registration));
  return true;
}

std::int32_t FindCustomDataType(std::string_view symbol) {
  for (const auto& [id, registration] : TheDataTypes()) {
    if (registration->instance->GetResourceSym() == symbol) return id;
  }
  return 0;
}

// Puts back the host's own types alone. Existing values still hold the registrations they were
// made with.
void ForgetCustomDataTypes() {
  TheDataTypes() = HostDataTypes();
}

// If the type is unknown or allocation fails, the record stays null but the type id is kept.
// Callers test the record to tell the cases apart.
CustomValue::CustomValue(std::int32_t type) : stored_{.type = type} {
  const auto found = TheDataTypes().find(type);
  if (found == TheDataTypes().end() || FailsNow(Fault::kAllocation, type)) return;
  registration_ = found->second;
  record_ = CallModule("CustomDataTypeClass::AllocData",
                       [&] { return registration_->instance->AllocData(); });
}

CustomValue::~CustomValue() {
  // A record implies a registration, so this one test covers both.
  if (record_ == nullptr) return;
  CallModule("CustomDataTypeClass::FreeData", [&] { registration_->instance->FreeData(record_); });
}

std::shared_ptr<const CustomValue> CustomValue::CopyOf(std::int32_t type, const void* record) {
  const std::shared_ptr<CustomValue> value(new CustomValue(type));
  const bool copied = value->record_ != nullptr && CallModule("CustomDataTypeClass::CopyData", [&] {
                        return value->registration_->instance->CopyData(record, value->record_);
                      });
  // On failure the value is dropped here, and its destructor frees the record that was allocated.
  return copied ? value : nullptr;
}

std::shared_ptr<const CustomValue> CustomValue::Load(Stored stored) {
  const std::shared_ptr<CustomValue> value(new CustomValue(stored.type));
  if (value->record_ == nullptr) {
    // Keeps level and bytes as they came, so that Save can return them unchanged.
    value->stored_ = std::move(stored);
    return value;
  }
  HyperFile file(std::move(stored.bytes));
  CallModule("CustomDataTypeClass::ReadData", [&] {
    return value->registration_->instance->ReadData(value->record_, &file, stored.level);
  });
  return value;
}

bool CustomValue::Save(Stored& stored) const {
  stored = stored_;
  if (record_ == nullptr) return true;
  HyperFile file;
  const bool written = CallModule("CustomDataTypeClass::WriteData", [&] {
    return registration_->instance->WriteData(record_, &file);
  });
  // The level is that of the current registration, not the one the value was loaded with, because
  // the bytes have just been written anew.
  stored.level = registration_->disk_level;
  stored.bytes = file.Bytes();
  return written;
}

bool operator==(const CustomValue& a, const CustomValue& b) {
  // Values with records have no level or bytes here, so for them this compares the types only.
  if (a.stored_ != b.stored_) return false;
  // Compare treats a null record as equal to any other, so a missing record is settled before the
  // call.
  if (a.record_ == nullptr || b.record_ == nullptr) return a.record_ == b.record_;
  return CallModule("CustomDataTypeClass::Compare",
                    [&] { return a.registration_->instance->Compare(a.record_, b.record_); }) == 0;
}

}  // namespace host
