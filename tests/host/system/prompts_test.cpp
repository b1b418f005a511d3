/*
 * Checks that dialogs take scripted answers in place of a user's and log what they showed.
 * Questions, renames and file dialogs are answered by calls made beforehand, and a prompt that
 * finds no answer is cancelled and reported by Session::End.
 */
#include "host/system/prompts.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/system/answers.h"

namespace host {
namespace {

TEST(Prompts, TakeTheirAnswersInOrderAndAreLogged) {
  Session session;
  AnswerQuestion(false);
  AnswerQuestion(true);
  // No value stands for a cancelled dialog, which must leave the name as it was.
  AnswerRename(std::nullopt);
  AnswerRename("Stage left");
  MessageDialog("Too many rows.", MessageIcon::kWarning);
  EXPECT_FALSE(QuestionDialog("Replace?"));
  EXPECT_TRUE(QuestionDialog("Really?"));
  String name = "Group";
  EXPECT_FALSE(RenameDialog(name));
  EXPECT_EQ(name, "Group");
  EXPECT_TRUE(RenameDialog(name));
  EXPECT_EQ(name, "Stage left");

  EXPECT_EQ(ShownPrompts().front(),
            (Prompt{.text = "Too many rows.", .icon = MessageIcon::kWarning}));
  EXPECT_EQ(ShownTexts(PromptKind::kQuestion), (std::vector<std::string>{"Replace?", "Really?"}));
  EXPECT_TRUE(session.End().empty());
}

TEST(Prompts, ForceASuffixWithoutLosingPartOfTheName) {
  Session session;
  // The ".2" belongs to the name, so the suffix is added and replaces nothing. "JSON" already
  // matches, whatever its case.
  for (const auto& [typed, chosen] :
       {std::pair("a/Stage 1.2", "a/Stage 1.2.json"), std::pair("a/rig.JSON", "a/rig.JSON")}) {
    AnswerFileDialog(typed);
    Filename file = "proposal.json";
    ASSERT_TRUE(FileSelect(file, FileSelectMode::kSave, "Save", "json"));
    EXPECT_EQ(file, chosen);
  }
  // The log holds the proposed file, not the path that was chosen.
  EXPECT_EQ(ShownPrompts().back(), (Prompt{.kind = PromptKind::kSaveFile,
                                           .text = "Save",
                                           .file = "proposal.json",
                                           .suffix = "json"}));
}

TEST(Prompts, WithoutAnAnswerAreCancelledAndFailTheSession) {
  {
    // Leaves an answer and a clipboard text behind; neither may reach the next session.
    Session earlier;
    AnswerQuestion(true);
    CopyStringToClipboard("left over");
    EXPECT_EQ(GetStringFromClipboard(), "left over");
  }
  Session session;
  EXPECT_FALSE(GetStringFromClipboard());
  EXPECT_FALSE(QuestionDialog("Replace?"));
  EXPECT_EQ(session.End(), (std::map<std::string, int>{{"unanswered prompt", 1}}));
}

}  // namespace
}  // namespace host
