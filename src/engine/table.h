// A table file and the views onto it.
#pragma once
#include "pch.h"

class TableFile;

// A row of a table, the table itself, or a list or value inside a row: a cheap view, valid until the game restarts.
// What isn't there reads as 0, "" or nothing, and so does everything below it.
class Row {
 public:
  Row() = default;
  explicit operator bool() const;  // is there such a row?

  int num(std::string_view field) const { return at(field).num(); }
  double real(std::string_view field) const { return at(field).real(); }
  std::string text(std::string_view field) const { return at(field).text(); }  // of a number too
  bool flag(std::string_view field) const { return at(field).flag(); }         // true, or a number other than 0
  Row rows(std::string_view field) const { return at(field); }                 // a list, or rows with ids of their own
  // The above report a field that no row of the table has. Where a table need not have it, ask this first, or read it as
  // row["field"].num().
  bool has(std::string_view field) const;

  // A plain value in a list.
  int num() const;
  double real() const;
  std::string text() const;
  bool flag() const;

  Row operator[](std::string_view id) const;  // in a list: the position, from 0
  template <std::integral Id> Row operator[](Id id) const { return find(int64_t(id)); }
  std::string key() const;  // the id this row was found under
  int id() const;           // the same as a number

  // Rows come in the order of their numbers, then those with other keys as the file has them; lists as they are.
  class Iterator;
  Iterator begin() const;
  Iterator end() const;
  size_t size() const;
  bool empty() const { return size() == 0; }

 private:
  friend class TableFile;
  Row(const TableFile* file, uint32_t cell, uint32_t name) : file_(file), cell_(cell), name_(name) {}
  Row at(std::string_view field) const;
  Row find(int64_t id) const;

  const TableFile* file_ = nullptr;
  uint32_t cell_ = 0, name_ = 0;
};

class Row::Iterator {
 public:
  using value_type = Row;
  using difference_type = std::ptrdiff_t;
  Iterator() = default;
  Row operator*() const { return row_; }
  const Row* operator->() const { return &row_; }
  Iterator& operator++();
  Iterator operator++(int) { return std::exchange(*this, Iterator(*this).next()); }
  bool operator==(const Iterator& o) const { return row_.cell_ == o.row_.cell_; }

 private:
  friend class Row;
  explicit Iterator(Row row) : row_(row) {}
  Iterator& next() { return ++*this; }
  Row row_;
};

// The parsed file, in a few flat arrays. Rows with the same fields share one list of names.
class TableFile {
 public:
  // nullptr for a text that isn't a table; `error` says why.
  static std::unique_ptr<TableFile> parse(std::string name, std::string_view json, std::string& error);
  Row root() const { return {this, uint32_t(cells_.size() - 1), kNoName}; }
  std::vector<std::string> unknownFields() const;  // asked for, but no row of the file has them
  size_t bytes() const;

 private:
  friend class Row;
  friend class TableReader;
  enum Kind : uint32_t { kNothing, kFlag, kInt, kReal, kText, kList, kRecord };
  struct Cell {
    uint32_t at;  // the number itself, or its place; of a list or record: its first cell
    uint32_t kind : 3;
    uint32_t size : 29;  // bytes or cells; of a record: its shape
  };
  struct Name {
    uint32_t at, size;
  };
  struct Shape {  // the names of a record's fields, or the ids of its rows
    uint32_t first, count;
    uint32_t slots;  // where its hash table begins; none for a short one
  };
  static constexpr uint32_t kNoName = ~0u, kNoSlots = ~0u, kShort = 8;

  std::string_view textAt(uint32_t at, uint32_t size) const { return {text_.data() + at, size}; }
  std::string_view nameAt(uint32_t name) const { return textAt(names_[name].at, names_[name].size); }
  static size_t hash(std::string_view name);
  static size_t slotCount(const Shape& shape);
  uint32_t find(const Shape& shape, std::string_view name) const;  // its position; the shape's count: there is none
  void missed(std::string_view field) const;

  std::string name_, text_;
  std::vector<Cell> cells_;
  std::vector<double> reals_;  // those that no cell can hold
  std::vector<Name> names_;
  std::vector<Shape> shapes_;
  std::vector<uint32_t> slots_;
  mutable std::map<std::string, bool, std::less<>> missed_;  // fields that a row lacked; true: no row has them
};
