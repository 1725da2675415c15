// An SQLite file: statements that are prepared once, changes of which all or none are kept, and a check for damage.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/outcome.h"

struct sqlite3;
struct sqlite3_stmt;

class Sqlite {
  public:
    // One use of a statement, whose text is always a literal. Values are bound, never part of it; bound texts must last as
    // long.
    class Query {
      public:
        template <class... Values>
        Query(Sqlite& file, const char* sql, const Values&... values) : statement_(file.Prepare(sql)) {
            int place = 0;
            (Bind(++place, values), ...);
        }
        ~Query();
        Query(const Query&) = delete;
        Query& operator=(const Query&) = delete;

        bool Row();                                // goes on to the next one
        bool Run();                                // to its end, without a row
        bool IsAtEnd() const { return isAtEnd_; }  // there are no more rows, for certain

        bool IsInt(int column);
        bool IsReal(int column);
        int Int(int column);
        double Real(int column);
        std::string Text(int column);

      private:
        void Bind(int place, int number);
        void Bind(int place, double number);
        void Bind(int place, std::string_view text);

        sqlite3_stmt* statement_;
        bool isAtEnd_ = false;
    };

    Sqlite() = default;
    ~Sqlite() { Close(); }
    Sqlite(const Sqlite&) = delete;
    Sqlite& operator=(const Sqlite&) = delete;

    Outcome Open(const std::string& file, const std::string& setUp);
    Outcome Run(const std::string& statements);  // without values
    Outcome Check();                             // reads all of a file that may be written to
    Outcome Failure();                           // of the last query
    bool IsDamaged() const;  // by the last failure; any other may pass, such as that of a full disk
    bool IsOpen() const { return database_; }
    void Close();  // a damaged file is left as it was found

    // Joins the open change, or begins one.
    template <class... Values>
    bool Write(const char* sql, const Values&... values) {
        return trouble_.empty() && End(sql, Begin() && Query(*this, sql, values...).Run());
    }
    int LastId() const;                         // of a row that was inserted
    int64_t Writes() const { return writes_; }  // so far
    // All that was written since the last one is kept, or nothing: after a write that failed it fails too.
    Outcome Commit();

  private:
    sqlite3_stmt* Prepare(const char* sql);
    bool Begin();
    bool End(const char* sql, bool isDone);

    sqlite3* database_ = nullptr;
    std::unordered_map<const char*, sqlite3_stmt*> statements_;
    int failure_ = 0;
    bool isChanging_ = false;
    std::string trouble_;  // of the open change
    int64_t writes_ = 0;
};
