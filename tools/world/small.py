"""Small things that are written down in short: shops, prize boxes, tips, talents, soldiers and the mine's blessings."""
from forms import parts
from things import COINS

TALENTS = {"gongjili": "攻击+{}", "gongjili_prop": "攻击+{}%", "hpLimit": "生命+{}", "hpLimit_prop": "生命+{}%", "fangyu": "防御+{}",
           "angerNum": "开场怒气+{}", "baojiProp": "暴击+{}%", "baojiHurt": "暴击伤害+{}", "shanbiProp": "闪避+{}%",
           "xixueProp": "吸血+{}%", "pugongHurt": "普攻伤害+{}", "jigongHurt": "大招伤害+{}", "kangbaoProp": "抗暴+{}%",
           "speed": "速度+{}", "mingzhongProp": "命中+{}%"}
PRIZES = 10800000
BLESSINGS = ["GONGJILI", "HP", "FANGYU", "BAOJILV", "KANGBAOPROP", "MINGZHONGPROP", "SHANBIPROP", "XIXUEPROP"]


def shop(world, record):
    """Reads goods, written as “what*how many:price”. Another coin may follow the price; “!” marks what is sold only once."""
    rows = {}
    for n, text in enumerate(record["goods"].split(), 1):
        award, price, coin, once = parts(r"(.+):(\d+)([^!]*)(!?)", text, "price")
        rows[n] = world.awards(award)[0] | {
            "needItemID": world.id(coin or record["coin"]), "needItemNum": int(price), "buyOnlyOne": len(once)}
    return rows


def treasures(world, boxes):
    """Makes two rows of each prize box: its draw names a package, and the package holds the prizes."""
    draws, packages = {}, {}
    for draw, box in world.each("treasure", boxes):
        package = PRIZES + draw
        draws[draw] = {"items": [{"item": {"itemID": package, "itemNum": 1}}]}
        packages[package] = {"name": box["name"], "items": [{"item": award} for award in world.awards(box["holds"])]}
    return {"choukaConfig": draws, "fbDropLibao": packages}


def golden(text):
    runs = enumerate(text.split("*"))
    return "".join(f"[color={'FFD86B' if n % 2 else 'FFFFFF'}]{run}[/color]" for n, run in runs if run)


def tips(texts):
    return {n: {"content": golden(text)} for n, text in enumerate(texts, 1)}


def talent(id_, record):
    """A talent that raises a single thing has type 1: the client makes its words by itself."""
    raised = {field: record.get(field, 0) for field in TALENTS}
    words = [TALENTS[field].format(value) for field, value in raised.items() if value]
    return {"id": id_, "talentName": record["name"], "resourceID": str(id_), "talentType": int(len(words) == 1),
            "talentDes": "，".join(words)} | raised


def box(world, id_, record):
    """Others can steal a box in the last third of its repair. Who opens it gets one of the things that it holds."""
    return {"name": record["name"], "desc": "修好以后，里面的东西归你。", "color": record["quality"], "repairTime": record["time"],
            "robTime": record["time"] // 3, "holds": world.awards(record["holds"]),
            "iconInRepair": f"box_{id_}", "iconInOpen": f"box_{id_}_open"}


def soldiers(world, names, technologies):
    rows = {}
    drilled = [(tech, world.id(name)) for tech, together in enumerate(names, 1) for name in together.split()]
    for tech, id_ in drilled:
        for level in range(len(technologies[tech]["ranks"].split())):
            price = tech + level
            rows[f"{id_}_{level}"] = {
                "cardId": id_, "stage": level, "techId": tech, "techLevel": level, "maxLimit": 20, "coinCost": 200 * price,
                "foodCost": 20 * price, "timeCost": 1 + price, "speedCost": 5 * price}
    return rows


def technology(id_, record):
    """Makes a technology's ranks. To learn the first takes a quarter of an hour, the last ten days."""
    ranks = {
        level: {"level": level, "name": name, "desc": record["text"], "addPropID": record["adds"],
                "addPropValue": record["step"] * level, "coinCost": 10000 * level ** 3,
                "timeCost": round(15 * level ** 4.3), "speedCost": 15 * level ** 2}
        for level, name in enumerate(record["ranks"].split())}
    return {"id": id_, "type": 1 if record["adds"] == "stage" else 2, "pic": record["pic"], "childs": ranks}


def blessings():
    """Makes the blessings that the mine sells for 3, 6 or 9 stars. Each raises something by as many percent."""
    def blessing(n, name, stars):
        return {"id": 10 * stars + n, "attributeName": name, "type": 1, "attributeVale": stars,
                "image": f"bless_{name}"}
    return {stars: {"items": [blessing(n, name, stars) for n, name in enumerate(BLESSINGS)]} for stars in (3, 6, 9)}


def floors(world, count):
    """Makes the mine's presents, one row for every three floors: they depend on the stars earned there."""
    def present(group, stars):
        return {"awards": [world.award(COINS["gold"], 500 * stars * group), world.award(COINS["tower"], 3 * stars)]}
    return {group: {"childs": {stars: present(group, stars) for stars in (3, 6, 9)}}
            for group in range(1, count // 3 + 1)}


def tables(world, layers):
    tips_, soldier, boxes = world.take("tips"), world.take("soldier"), world.take("box")
    technologies = {int(id_): record for id_, record in world.take("technology").items()}
    for id_, record in boxes.items():
        world.named(record["name"], id_)
    shops = {name: shop(world, record) for name, record in world.each("shop", world.take("shop"))}
    return shops | treasures(world, world.take("treasure")) | {
        "systemTips": tips(tips_["loading"]),
        "systemScrollTips": tips(tips_["ticker"]),
        "cardTalentConfig": {id_: talent(id_, record) for id_, record in world.take("talent").items()},
        "repairBox": {id_: box(world, id_, record) for id_, record in boxes.items()},
        "soldierTypeConfig": soldiers(world, soldier["heroes"], technologies),
        "technologyConfig": {id_: technology(id_, record) for id_, record in technologies.items()},
        "towerAttributeConfig": blessings(),
        "towerBigLayerAwardConfig": floors(world, layers),
    }
