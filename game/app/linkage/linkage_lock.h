// Keeps strangers from guessing the password of an account: after five wrong ones in a row, no other try for a day. The
// device remembers it.
#pragma once

class LinkageLock {
  public:
    static bool IsLocked();  // lets go of a lock that has run out
    static void NoteFailure();
    static void Release();

  private:
    static constexpr int failuresAllowed = 5;
    static constexpr int secondsLocked = 24 * 60 * 60;
};
