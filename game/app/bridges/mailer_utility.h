// Opens the player's mail program with a letter to the game's support: who plays, on what, and room for the question.
// Who has no such program is told the address.
#pragma once

#include <string>

struct MailerUtility {
    enum MailType { CONTACT = 1 };

    static void OpenMailer(MailType type);
    static std::string MailAddress(MailType type);  // "mailto:..." with subject and body
};
