/*
 * Keeps the open documents in one owning list and remembers which of them is active.
 * InsertDocument takes ownership but leaves the active document unchanged; CloseDocument frees a
 * document and picks a successor if it was the active one. Callers get raw pointers, which last
 * until that close.
 */
#include "host/scene/open_documents.h"

#include <algorithm>
#include <atomic>

#include "host/loop/events.h"
#include "host/scene/document.h"
#include "host/viewport/view_list.h"

namespace host {
namespace {

// The screen frame given to the views of an open document.
constexpr ViewFrame kOnScreen = {0, 0, 1000, 800};

// In the order in which they were opened.
std::vector<Owned<BaseDocument>> open_documents;
std::atomic<BaseDocument*> active_document = nullptr;

auto FindOpen(const BaseDocument* document) {
  return std::ranges::find(open_documents, document, &Owned<BaseDocument>::get);
}

void MakeActive(BaseDocument* document) {
  // Activating the document that is already active triggers no event.
  if (active_document.exchange(document) != document) EventAdd();
}

}  // namespace

BaseDocument* InsertDocument(Owned<BaseDocument> document) {
  if (document == nullptr) return nullptr;
  for (std::int32_t i = 0; i < document->GetBaseDrawCount(); ++i) {
    document->GetBaseDraw(i)->SetFrame(kOnScreen);
  }
  return open_documents.emplace_back(std::move(document)).get();
}

std::vector<BaseDocument*> OpenDocuments() {
  std::vector<BaseDocument*> documents;
  for (const Owned<BaseDocument>& document : open_documents) documents.push_back(document.get());
  return documents;
}

// Null, or a document that is not open, leaves the active one as it is.
void SetActiveDocument(BaseDocument* document) {
  if (IsOpenDocument(document)) MakeActive(document);
}

BaseDocument* GetActiveDocument() {
  return active_document;
}

void CloseDocument(BaseDocument* document) {
  const auto found = FindOpen(document);
  if (found == open_documents.end()) return;
  // Keeps the document alive until the function returns, so it is freed only after it has left the
  // list and the active pointer has moved on.
  const Owned<BaseDocument> closed = std::move(*found);
  open_documents.erase(found);
  if (document != GetActiveDocument()) return;
  // The last one in the list takes over: with A, B and C open, closing an active A activates C.
  MakeActive(open_documents.empty() ? nullptr : open_documents.back().get());
}

void CloseAllDocuments() {
  while (!open_documents.empty()) CloseDocument(open_documents.front().get());
}

bool IsOpenDocument(const BaseDocument* document) {
  return document != nullptr && FindOpen(document) != open_documents.end();
}

}  // namespace host
