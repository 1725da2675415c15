#include "server/link_codes.h"

bool LinkCodes::Store(std::string_view linkId, std::string_view password, int player, DateTime until) {
    return file_.Write("DELETE FROM link WHERE player = ?", player) &&
           file_.Write("INSERT INTO link VALUES (?, ?, ?, ?, 5)", linkId, password, player, until.Text());
}

int LinkCodes::PlayerOf(std::string_view linkId, std::string_view password, DateTime now) {
    Sqlite::Query link(file_, "SELECT password, player, until, tries FROM link WHERE link_id = ?", linkId);
    if (!link.Row() || link.Int(3) < 1 || link.Text(2) < now.Text()) return 0;
    if (link.Text(0) == password) return link.Int(1);
    file_.Write("UPDATE link SET tries = tries - 1 WHERE link_id = ?", linkId);
    return 0;
}

bool LinkCodes::Delete(std::string_view linkId) {
    return file_.Write("DELETE FROM link WHERE link_id = ?", linkId);
}
