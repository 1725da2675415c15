// Reads a scenario's script. Every line before a text in 「」 belongs to that text's page:
//
//     // a comment; so is a line that begins with ;
//     BG bg001_01            the place                  MU BGM_Map      music; "stop" ends it
//     P1 1/1,f2,i20          slot 1 (0 to 4): character 1 in costume 1 with face 2, fading in over 20 frames (o: out)
//     P3 205                 an enemy                   A  1            slot 1 talks
//     E  3,c000000           an EffectId, its colour    SE bell         a sound as the typing starts
//     V  C001_045            a voice                    #S 行く         a choice, offered in the place of this page
//     #L 行く                the page belongs to that choice, and is skipped when another one was picked
//     ルカ                   any other line: who talks
//     「ほら、<se bell><color=#C2601A>鐘</color>だよ。」
//
// A line whose third character is a space is a command, whatever it begins with. Scripts are outside data: a value that
// makes no sense is logged and dropped, and the reading goes on.
#pragma once

#include <string>
#include <string_view>

#include "game/story/script/adv_data.h"

class AdvFileReader {
  public:
    static constexpr size_t maxBytes = 256 * 1024;  // a longer script has no pages

    static AdvData LoadScenario(std::string_view script);

  private:
    explicit AdvFileReader(std::string_view script);

    void checkData();
    void ReadCommand();
    void ReadPageText();
    void commaSeparated(char kind, int slot);
    void SetFirstField(char kind, int slot, const std::string& value);
    void SetOption(char letter, int slot, const std::string& value);
    void SetTalking(const std::string& value);
    void SetFigure(int slot, const std::string& value);
    void searchAndSetSeData(std::u16string_view text);

    char16_t At(size_t ahead) const { return at_ + ahead < text_.size() ? text_[at_ + ahead] : u'\n'; }
    std::u16string_view TakeUpTo(size_t end);  // and moves behind the character there
    std::u16string_view TakeLine() { return TakeUpTo(text_.find(u'\n', at_)); }
    std::string getLineText();

    std::u16string text_;  // the format counts in UTF-16 units
    size_t at_ = 0;
    AdvData data_;
    AdvPage page_;
    int choiceCount_ = 0;
};
