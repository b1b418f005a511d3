/*
 * Follows the text of a query through its stages: splitting into terms, reading the terms as
 * chips, rewriting single terms, and setting the brand and lumens controls from it. No models are
 * filtered here; the five-model catalogue only supplies brand names and the lumens limit.
 */
#include "engine/search/query.h"

#include <gtest/gtest.h>

#include "engine/search/filter_controls.h"
#include "tests/engine/search/five_models.h"

namespace kavel {
namespace {

std::string Chips(std::string_view query) {
  std::string texts;
  for (const QueryChip& chip : ParseQuery(TokenizeQuery(query)).chips) texts += chip.text + "|";
  return texts;
}

TEST(Query, SplitsAtTheEarliestOperatorOutsideQuotes) {
  // Each term lists its text, lower-cased key, operator and value. "x:y=z" splits at the colon and
  // keeps "y=z" whole, "=5" has no key and stays a free word, and an unclosed quote runs to the
  // end with its blanks.
  const std::vector<QueryTerm> expected = {{"x:y=z", "x", ":", "y=z"},
                                           {"Brand=Acme Pro", "brand", "=", "Acme Pro"},
                                           {"a>=1", "a", ">=", "1"},
                                           {"=5", "", "", "=5"},
                                           {"open  end", "", "", "open  end"}};
  EXPECT_EQ(TokenizeQuery(" x:y=z\tBrand=\"Acme Pro\" \"\" a>=1 =5 \"open  end"), expected);
}

TEST(Query, ShowsHowEachTermWasUnderstood) {
  // A colon means "at least" for lumens but "=" for throw. An operator inside the value wins, so
  // "=<=.5" becomes "<= 0.5", and reversed bounds are swapped. Terms with a known key but an
  // unreadable value give no chip.
  const std::pair<std::string, std::string> cases[] = {
      {" \t", ""},
      {"LUMENS>=25000 weight<80 kg", "lumens >= 25 000 lm|weight < 80 kg|\"kg\"|"},
      {"lumens:5000 throw:1,20 lumens=<=.5", "lumens >= 5 000 lm|throw = 1.2|lumens <= 0.5 lm|"},
      {"lumens=10000-5000 lumens=-5 stack=-3--1",
       "lumens 5 000 - 10 000 lm|lumens = -5 lm|stack -3 - -1|"},
      {"tr<0.8 series=Abc qpd=On f>+2.", "throw < 0.8|serie = Abc|quad = yes|fvalue > 2|"},
      {"quad=0 lens>x", "quad = no|lens = x|"},
      {"colour=Red >5000 :x", "\"colour=Red\"|\">5000\"|\":x\"|"},
      {"brand= colour= lumens=5- lumens>5000lm lumens=1e3 tr=1.2.3 tr=. quad=maybe", ""},
      {"\xFF\xC3", "\"\xFF\xC3\"|"},
  };
  for (const auto& [query, chips] : cases) EXPECT_EQ(Chips(query), chips) << query;
  // The number is the position of the term, not of the chip: "quad=maybe" is term 0 and gives no
  // chip, so "Word" has 1.
  EXPECT_EQ(ParseQuery(TokenizeQuery("quad=maybe Word ref=a")).chips,
            (std::vector<QueryChip>{{"\"Word\"", 1, false}, {"ref = a", 2, true}}));
}

TEST(Query, RewritesOnlyTheNamedTerms) {
  const std::string query = "brand=Acme  lumens>5000 \"short throw\" colour=x";
  // The old brand term is removed and the new one goes to the end, in quotes because its value
  // holds a blank.
  EXPECT_EQ(SetQueryField(query, "brand", "Acme Pro"),
            "lumens>5000 \"short throw\" colour=x brand=\"Acme Pro\"");
  EXPECT_EQ(SetQueryField("tr<1 brand=\"Acme Pro\" throw>2", "throw", ""), "\"brand=Acme Pro\"");
  EXPECT_EQ(QueryWithoutTerm(TokenizeQuery(query), 1), "brand=Acme \"short throw\" colour=x");
  // The two results are "res=" and "a res=", so a trailing blank is not doubled.
  EXPECT_EQ(QueryWithFieldKey("", "res") + QueryWithFieldKey("a ", "res"), "res=a res=");
}

TEST(FilterControls, FollowTheQuery) {
  const FilterChoices choices = ListFilterChoices(*CatalogueOf(FiveModels()));
  ASSERT_EQ(choices.brands, (std::vector<std::string>{"Acme", "Acme Pro", "zeta"}));
  // The figures are the position of the brand, with 0 for none, then the lower and upper lumens.
  // ACME is the first brand whatever its case, and 9000.9 loses its fraction. 8000-2000 is turned
  // round to 2000-8000 before 3000 raises its lower end, and limits far outside the scale end at 0
  // and 25000.
  const std::pair<std::string, FilterControls> cases[] = {
      {"", {0, 0, 25000}},
      {"lumens>=6000 lumens<=9000.9 brand=ACME", {1, 6000, 9000}},
      {"lumens=7000 brand=zeta brand=zet", {0, 0, 25000}},
      {"lumens=8000-2000 lumens:3000", {0, 3000, 8000}},
      {"lumens<99999999999 lumens>-99999999999", {0, 0, 25000}},
  };
  for (const auto& [query, controls] : cases) {
    EXPECT_EQ(SyncFilterControls(TokenizeQuery(query), choices), controls) << query;
  }
  EXPECT_EQ(ListFilterChoices(*CatalogueOf({})).lumens_cap, 5000);
}

}  // namespace
}  // namespace kavel
