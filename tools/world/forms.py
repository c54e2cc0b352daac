"""What each kind of record must say, and after the “|” what it may say besides. “star:1..5” is a whole number from 1 to 5."""
import re


def fields(text):
    return {name: limits for name, _, limits in (word.partition(":") for word in text.split())}


FORMS = {name: tuple(fields(part) for part in (text + " | ").split("|")[:2]) for name, text in {
    "hero": "name race quality:1..7 star:1..5 type skill style aim passive story | "
            "gender state special attack leader picture skillID tough speed",
    "monster": "name race quality:1..7 star:1..5 type story | gender style skill aim state attack picture tough speed",
    "captain": "name race quality:1..7 star:1..5 type skill style aim story | gender state attack tough speed",
    "passive": "| when attack defence speed hit dodge critical skill damage healing suffered lasting toWomen "
               "chance leaves plain immune recovers cheers clings repairs lives text",
    "form": "hero name story",
    "style": "| act move throw around hit react buff sound hitsound shake",
    "effect": "sheet | name time loop offx offy scale bones",
    "item": "name text quality:1..7 price:0..9999999 | use gives:1..9999999 holds picture",
    "money": "name text picture",
    "suit": "name quality:1..6 pieces | race",
    "equip": "name kind quality:1..6 heroes text",
    "wing": "name text", "pet": "name text", "gem": "name text", "crystal": "name text", "emblem": "name text",
    "fashion": "name hero form text",
    "chapter": "name level:1..999 ground anchorages drops chests stages | ahead climb welcome",
    "explore": "name level:1..999 vip:0..99 picture ground slogan usage drops stages | changes",
    "guild": "name level:1..999 climb ground drops stages",
    "worldboss": "name level:1..999 vip:0..99 picture slogan usage enemies drops text",
    "tower": "ground guards signs bosses", "bosses": "enemy text",
    "stages": "name enemies text | ground kind drops talk",
    "system": "| name level:1..999 edition:1..2 screen part way red talkModule music picture text type ground talk",
    "talk": "lines",
    "shop": "coin goods",
    "treasure": "name holds",
    "box": "name quality:1..7 time:1..99999 holds",
    "technology": "pic ranks text adds step",
    "talent": "name | gongjili gongjili_prop hpLimit hpLimit_prop fangyu angerNum baojiProp baojiHurt "
              "shanbiProp xixueProp pugongHurt jigongHurt kangbaoProp speed mingzhongProp",
}.items()}

# The numbers of records. By them the game knows what a thing is; “{}” is how many there are of their kind.
NUMBERS = {
    "hero": "10000001..10000120", "monster": "10001001..10001999", "form": "10000301..10000999", "item": "10300001..10399999",
    "money": "10400001..10499999", "equip": "10100001..10199999", "box": "11100001..11199999", "talent": "11200001..11299999",
    "suit": "1..999", "fashion": "1..999", "wing": "1..6", "pet": "1..6", "emblem": "1..6", "gem": "1..4", "crystal": "1..16",
    "chapter": "1..{}", "guild": "1..{}", "technology": "1..{}", "explore": "1001..1099", "system": "0..9999",
}


def pick(choices, name, what):
    if name not in choices:
        raise ValueError(f"“{name}” is no {what}; there are {' '.join(map(str, choices))}")
    return choices[name]


def parts(pattern, text, what):
    """Gives the groups of the pattern, or complains when the text is written in another way."""
    if not (match := re.fullmatch(pattern, text)):
        raise ValueError(f"“{text}” is no {what}")
    return match.groups()


def within(limits, value, what):
    low, high = map(int, limits.split(".."))
    if type(value) is not int or not low <= value <= high:
        raise ValueError(f"{what} = {value!r} is no whole number from {low} to {high}")


def compare(kind, record):
    """Complains about a field that is missing or that nobody knows."""
    if kind not in FORMS:
        return
    needed, allowed = FORMS[kind]
    if unknown := [field for field in record if field not in needed | allowed]:
        raise ValueError(f"“{unknown[0]}” is no field of a {kind}")
    if missing := [field for field in needed if field not in record]:
        raise ValueError(f"{' and '.join(missing)} missing")
    for field, value in record.items():
        if limits := (needed | allowed)[field]:
            within(limits, value, field)
        if field in FORMS and isinstance(value, list):
            for inner in value:
                try:
                    compare(field, inner)
                except ValueError as error:
                    raise ValueError(f"“{next(iter(inner.values()), '')}”: {error}") from None
