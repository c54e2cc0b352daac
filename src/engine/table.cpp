/*
 * Turns JSON text into a few flat arrays and reads them through small views. TableFile::parse runs
 * a TableReader over the parsed tree; children are stored before their parent, so the root's cell
 * comes last. A Row holds only a file pointer and indices, so its TableFile must outlive it. A
 * lookup goes from Row to TableFile::find, which searches the names of the record's shape; a miss
 * gives a Row without a file, and that reads as zero or empty at every further step.
 */
#include "table.h"

#include <charconv>
#include <simdjson.h>

#include "log.h"

namespace {

// Reads a key as a number, if it is one. Rows with such keys come in the order of their numbers.
std::optional<uint64_t> asNumber(std::string_view key) {
  uint64_t number = 0;
  const auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), number);
  // The whole key must be digits: "12a" stops early, "-5" and an empty key fail, and so does a
  // number beyond 64 bits. "007" passes as 7.
  if (error != std::errc() || end != key.data() + key.size()) return {};
  return number;
}

// "9" comes before "10", and both before "a". Two keys that aren't numbers count as equal, so a
// stable sort leaves them in file order.
bool comesBefore(std::string_view a, std::string_view b) {
  const auto x = asNumber(a), y = asNumber(b);
  return x && (!y || *x < *y);
}

// Takes the number at the start of the text: "12px" gives 12. Where there is none, value stays 0.
double toReal(std::string_view text) {
  double value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return std::isfinite(value) ? value : 0;  // "Nancy" begins like a number
}

}  // namespace

// Turns a parsed text into a TableFile. A record's or list's cells must stand together, so they wait on a stack until
// it ends.
class TableReader {
 public:
  explicit TableReader(TableFile& file) : file_(file) { file_.shapes_.push_back({0, 0, TableFile::kNoSlots}); }

  void read(simdjson::dom::element root) {
    if (!root.is_object() && !root.is_array()) throw std::runtime_error("it holds no rows");
    // The root's cell goes in after everything below it, because TableFile::root() takes the last
    // cell.
    const auto cell = value(root, 0);
    file_.cells_.push_back(cell);
    file_.text_.shrink_to_fit();
    file_.cells_.shrink_to_fit();
    file_.reals_.shrink_to_fit();
    file_.names_.shrink_to_fit();
    file_.shapes_.shrink_to_fit();
    file_.slots_.shrink_to_fit();
  }

 private:
  using Cell = TableFile::Cell;
  using Name = TableFile::Name;
  using Shape = TableFile::Shape;
  using Type = simdjson::dom::element_type;

  Cell value(simdjson::dom::element v, size_t depth) {
    switch (v.type()) {
      case Type::OBJECT: return record(v.get_object().value_unsafe(), depth);
      case Type::ARRAY: return list(v.get_array().value_unsafe(), depth);
      case Type::STRING: {
        const auto name = keep(v.get_string().value_unsafe());
        return {name.at, TableFile::kText, name.size};
      }
      case Type::INT64: {
        const int64_t number = v.get_int64().value_unsafe();
        // A number that survives the cast to 32 bits sits in the cell itself; 5000000000 doesn't,
        // and goes to reals_ as a double.
        return int32_t(number) == number ? Cell{uint32_t(number), TableFile::kInt, 0} : real(double(number));
      }
      case Type::UINT64: return real(double(v.get_uint64().value_unsafe()));
      case Type::DOUBLE: return real(v.get_double().value_unsafe());
      case Type::BOOL: return {v.get_bool().value_unsafe(), TableFile::kFlag, 0};
      // A JSON null becomes kNothing, which a Row treats as not being there.
      default: break;
    }
    return {0, TableFile::kNothing, 0};
  }

  Cell real(double number) {
    file_.reals_.push_back(number);
    return {uint32_t(file_.reals_.size() - 1), TableFile::kReal, 0};
  }

  Cell list(simdjson::dom::array items, size_t depth) {
    // In [1, [2, 3], 4] the 1 waits while 2 and 3 are stacked and placed at 0 and 1; then the
    // inner list's cell and the 4 join it, and the outer list is placed from 2 on.
    const size_t first = cells_.size();
    for (auto item : items) cells_.push_back(value(item, depth + 1));
    const auto count = uint32_t(cells_.size() - first);
    return {place(first), TableFile::kList, count};
  }

  // Most records have the fields of the last one at the same depth, and share its shape.
  Cell record(simdjson::dom::object fields, size_t depth) {
    if (depth >= last_.size()) last_.resize(depth + 1, 0);
    const size_t first = cells_.size();
    // A copy, not a reference: records nested in the fields add to shapes_, which may move its
    // memory. Shape 0 is the empty one, where every new depth starts.
    const Shape like = file_.shapes_[last_[depth]];
    uint32_t count = 0;
    bool same = true;
    for (auto [key, field] : fields) {
      same = same && count < like.count && file_.nameAt(like.first + count) == key;
      ++count;
      cells_.push_back(value(field, depth + 1));
    }
    // This must come before place(), as newShape may reorder the cells still waiting on the stack.
    if (!same || count != like.count) last_[depth] = newShape(fields, first);
    return {place(first), TableFile::kRecord, last_[depth]};
  }

  uint32_t newShape(simdjson::dom::object fields, size_t first) {
    std::vector<std::pair<std::string_view, Cell>> rows;
    // The fields are walked a second time in the same order, so the cell of the n-th field is the
    // n-th from first.
    for (auto [key, field] : fields) rows.push_back({key, cells_[first + rows.size()]});
    const auto before = [](const auto& a, const auto& b) { return comesBefore(a.first, b.first); };
    if (!std::is_sorted(rows.begin(), rows.end(), before)) {
      std::stable_sort(rows.begin(), rows.end(), before);
      // The cells follow the sorted names, since a field's position serves for both.
      for (size_t i = 0; i < rows.size(); ++i) cells_[first + i] = rows[i].second;
    }

    const Shape shape{uint32_t(file_.names_.size()), uint32_t(rows.size()),
                      rows.size() > TableFile::kShort ? uint32_t(file_.slots_.size()) : TableFile::kNoSlots};
    for (const auto& row : rows) file_.names_.push_back(keep(row.first));
    if (shape.slots != TableFile::kNoSlots) {
      const size_t count = TableFile::slotCount(shape);
      file_.slots_.resize(shape.slots + count, 0);
      const auto slots = std::span(file_.slots_).subspan(shape.slots);
      for (uint32_t i = 0; i < rows.size(); ++i) {
        size_t at = TableFile::hash(rows[i].first) & (count - 1);
        while (slots[at] && rows[slots[at] - 1].first != rows[i].first) at = (at + 1) & (count - 1);
        // Stored as position plus one, because 0 marks a free slot.
        slots[at] = i + 1;  // of two rows with one id the later counts
      }
    }
    file_.shapes_.push_back(shape);
    return uint32_t(file_.shapes_.size() - 1);
  }

  // Moves the cells from `first` on to their final place.
  uint32_t place(size_t first) {
    const auto at = uint32_t(file_.cells_.size());
    file_.cells_.insert(file_.cells_.end(), cells_.begin() + ptrdiff_t(first), cells_.end());
    // Cuts the stack back to where this record or list began; the cells of the enclosing ones stay
    // below.
    cells_.resize(first);
    return at;
  }

  Name keep(std::string_view text) {
    file_.text_ += text;
    // An offset stays right when text_ grows and moves, where a pointer wouldn't.
    return {uint32_t(file_.text_.size() - text.size()), uint32_t(text.size())};
  }

  TableFile& file_;
  std::vector<Cell> cells_;
  std::vector<uint32_t> last_;  // the last shape at each depth
};

std::unique_ptr<TableFile> TableFile::parse(std::string name, std::string_view json, std::string& error) {
  thread_local simdjson::dom::parser parser;  // kept warm: fresh memory for it would double the time
  auto file = std::make_unique<TableFile>();
  file->name_ = std::move(name);
  try {
    // The tree lives in the parser's memory until its next parse, which is no matter: keep()
    // copies all names and texts. Bad JSON throws from value() and ends in the catch below.
    TableReader(*file).read(parser.parse(json.data(), json.size()).value());
    return file;
  } catch (const std::exception& e) {
    error = e.what();
    return nullptr;
  }
}

// The reader and find() must use the same hash. std::hash may differ between programs, so slots
// are good in memory only.
size_t TableFile::hash(std::string_view name) { return std::hash<std::string_view>()(name); }

// A power of two, so that a mask can replace the modulo, and larger than the count, so that a
// search ends at a free slot. 9 names give 11 and then 16 slots; 100 give 125 and then 128.
size_t TableFile::slotCount(const Shape& shape) { return std::bit_ceil(shape.count + shape.count / 4); }

uint32_t TableFile::find(const Shape& shape, std::string_view name) const {
  if (shape.slots == kNoSlots) {
    // Searches from the back, so the later of two equal names wins, as it does in the hash table.
    for (uint32_t i = shape.count; i-- > 0;)
      if (nameAt(shape.first + i) == name) return i;
    return shape.count;
  }
  const size_t last = slotCount(shape) - 1;
  for (size_t at = hash(name) & last;; at = (at + 1) & last) {
    const uint32_t slot = slots_[shape.slots + at];
    if (!slot) return shape.count;
    if (nameAt(shape.first + slot - 1) == name) return slot - 1;
  }
}

void TableFile::missed(std::string_view field) const {
  // The scan over all names runs once per field, so the answer is stored even when the field is
  // known. A field that only some rows lack stays silent.
  if (missed_.contains(field)) return;
  const auto known = [&](const Name& name) { return textAt(name.at, name.size) == field; };
  const bool unknown = std::none_of(names_.begin(), names_.end(), known);
  missed_.emplace(field, unknown);
  if (unknown) warn("{}: no row has a field \"{}\"", name_, field);
}

std::vector<std::string> TableFile::unknownFields() const {
  std::vector<std::string> fields;
  for (const auto& [field, unknown] : missed_)
    if (unknown) fields.push_back(name_ + ": " + field);
  return fields;
}

size_t TableFile::bytes() const {
  return sizeof(*this) + text_.capacity() + cells_.capacity() * sizeof(Cell) + reals_.capacity() * sizeof(double) +
         names_.capacity() * sizeof(Name) + shapes_.capacity() * sizeof(Shape) + slots_.capacity() * sizeof(uint32_t);
}

Row::operator bool() const { return file_ && file_->cells_[cell_].kind != TableFile::kNothing; }

Row Row::operator[](std::string_view id) const {
  if (!file_) return {};
  const auto& cell = file_->cells_[cell_];
  if (cell.kind == TableFile::kList) {
    const auto position = asNumber(id);
    // Compared in 64 bits before the cast, so a huge position can't wrap round to a valid one.
    return position && *position < cell.size ? Row(file_, cell.at + uint32_t(*position), TableFile::kNoName) : Row();
  }
  if (cell.kind != TableFile::kRecord) return {};
  const auto& shape = file_->shapes_[cell.size];
  const uint32_t i = file_->find(shape, id);
  // Value and name lie at the same offset, one from the record's first cell, the other from the
  // shape's first name.
  return i < shape.count ? Row(file_, cell.at + i, shape.first + i) : Row();
}

Row Row::find(int64_t id) const {
  char digits[24];
  // The id is looked up by its plain digits, so 7 finds "7" but not "07". A negative id can match
  // a record's key, but no position in a list.
  return (*this)[std::string_view(digits, size_t(std::to_chars(digits, std::end(digits), id).ptr - digits))];
}

bool Row::has(std::string_view field) const { return bool((*this)[field]); }

Row Row::at(std::string_view field) const {
  const Row found = (*this)[field];
  // A field that is null has been found and isn't reported, nor is anything asked of a row that is
  // itself missing.
  if (!found.file_ && file_ && file_->cells_[cell_].kind == TableFile::kRecord) file_->missed(field);
  return found;
}

double Row::real() const {
  if (!file_) return 0;
  const auto& cell = file_->cells_[cell_];
  switch (cell.kind) {
    // The cell holds the bits unsigned; the cast brings the sign back, so 4294967295 reads as -1.
    case TableFile::kInt: return int32_t(cell.at);
    case TableFile::kReal: return file_->reals_[cell.at];
    case TableFile::kText: return toReal(file_->textAt(cell.at, cell.size));
    case TableFile::kFlag: return cell.at;
    default: return 0;
  }
}

// Clamped first, because converting a double outside the range of int is undefined. Fractions are
// cut off: 2.9 gives 2.
int Row::num() const { return int(std::clamp(real(), -2147483648.0, 2147483647.0)); }

std::string Row::text() const {
  if (!file_) return {};
  const auto& cell = file_->cells_[cell_];
  switch (cell.kind) {
    case TableFile::kText: return std::string(file_->textAt(cell.at, cell.size));
    case TableFile::kInt: return std::to_string(int32_t(cell.at));
    case TableFile::kReal: return fmt::format("{}", file_->reals_[cell.at]);
    default: return {};
  }
}

// Text goes through its number too: "1" is true, but the text "true" reads as 0 and is false.
bool Row::flag() const { return real() != 0; }

std::string Row::key() const {
  return file_ && name_ != TableFile::kNoName ? std::string(file_->nameAt(name_)) : std::string();
}

int Row::id() const { return int(asNumber(key()).value_or(0)); }

size_t Row::size() const {
  if (!file_) return 0;
  const auto& cell = file_->cells_[cell_];
  if (cell.kind == TableFile::kList) return cell.size;
  // For a record the cell's size is the index of its shape, so the count comes from there. Plain
  // values have none, whatever the length of their text.
  return cell.kind == TableFile::kRecord ? file_->shapes_[cell.size].count : 0;
}

Row::Iterator Row::begin() const {
  if (empty()) return {};
  const auto& cell = file_->cells_[cell_];
  const bool named = cell.kind == TableFile::kRecord;
  return Iterator({file_, cell.at, named ? file_->shapes_[cell.size].first : TableFile::kNoName});
}

Row::Iterator Row::end() const {
  if (empty()) return {};
  // This has no name, unlike begin() of a record, which does no harm as iterators compare by cell
  // alone.
  return Iterator({file_, file_->cells_[cell_].at + uint32_t(size()), TableFile::kNoName});
}

Row::Iterator& Row::Iterator::operator++() {
  ++row_.cell_;
  // Names advance in step with the cells. kNoName must stay as it is: one more would wrap to 0,
  // the first name in the file.
  if (row_.name_ != TableFile::kNoName) ++row_.name_;
  return *this;
}
