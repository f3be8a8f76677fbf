"""Two messages as one: people tell something beside what they want, and want several things at once."""

LONGEST = 70
MOST_TOLD = 30
SIGNS = [".", ".", ".", "!", ",", "-", "⏎", "⏎", ". . .", ""]
LINKS = [",", ",", ".", ".", ";", "/", "⏎", "and", ", and", ". And", "also", "then", ""]
TOLD = [{"chat"}, {"chat", "praise"}, {"chat", "thanks"}, {"chat", "praise", "thanks"}]
ORDERS = {"change", "more", "others", "tool"}


def joined(first, last, link, **others):
    """`others` is what the joined message has of its own."""
    is_ended = not first.words[-1][-1].isalnum() and not link.isalpha()
    links = [] if is_ended else link.split()
    nothing = ["none"] * len(links)
    return first.copy(
        words=first.words + links + last.words, marks=first.marks + nothing + last.marks, **others
    )


def groups_of(message, marks):
    """How many passages count for one of these."""
    return sum(
        mark in marks and (at == 0 or message.marks[at - 1] != mark) for at, mark in enumerate(message.marks)
    )


def is_one_order(message):
    """Whether it surely wants one thing only."""
    is_plain = len(ORDERS & {*message.acts}) < 2 and len(message.acts) < 3
    return message.kind == "planned" and is_plain and groups_of(message, "rmsp") < 2 and groups_of(message, "lgtb") < 2


def with_openings(message):
    return message.copy(opens=[False] * len(message.words)) if is_one_order(message) else message


def is_of_some(message):
    """Whether it is an order of clips that it names, or of a further one."""
    is_order = message.present.state == "made" and ORDERS & {*message.acts}
    return is_order and is_one_order(message) and groups_of(message, "rm") == 1


class Others:
    """What may stand beside a message."""

    def __init__(self, messages):
        self.told, self.orders = {}, []
        for message in messages:
            is_told = set(message.acts) in TOLD and set(message.marks) == {"none"}
            if is_told and len(message.words) <= MOST_TOLD:
                self.told.setdefault(message.present.state, []).append(message)
            elif is_of_some(message) and len(message.words) <= MOST_TOLD:
                self.orders.append(message)
        # Before anything is there, people tell the same as before a plan is carried out.
        self.told["none"] = [*self.told.get("none", []), *self.told["plan"]]

    def beside_told(self, message, chance):
        """Whatever is told changes nothing of what is wanted."""
        told = chance.choice(self.told[message.present.state])
        if "chat" in message.acts or len(message.words) + len(told.words) > LONGEST:
            return message
        first, last = (message, told) if chance.random() < 0.3 else (told, message)
        both = joined(first, last, chance.choice(SIGNS), **own_of(message))
        if not message.opens:
            return both
        beside = [False] * (len(both.words) - len(message.words))
        return both.copy(opens=message.opens + beside if first is message else beside + message.opens)

    def with_another(self, message, chance):
        """Two orders, of which the second one opens where it begins."""
        other = chance.choice(self.orders)
        if not is_of_some(message) or len(message.words) + len(other.words) > LONGEST:
            return message
        both = joined(message, other, chance.choice(LINKS), acts=[*dict.fromkeys(message.acts + other.acts)])
        start = len(both.words) - len(other.words)
        return both.copy(opens=[at == start for at in range(len(both.words))])


def own_of(message):
    return {name: getattr(message, name) for name in ("kind", "present", "plan", "acts", "opens", "is_rare")}
