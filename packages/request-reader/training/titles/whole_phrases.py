"""Where a title may begin and end: src/titles/whole-phrases.ts tells the same."""

FIGURES = """one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand""".split()
# "People think that a watchmaker always knows the time" doesn't say that he does.
HANGING = {*"that if whether like nobody not never didn't couldn't".split()}
WORDS_HANGING = 2
# What follows them belongs to them. No editor has parted the two.
LEADING = {
    *"""the a an my your his our their this every no i he we she they i've i'd we've we'd he'd she'd they'd they've don't
    what how whole old little first last next half""".split()
}
UNFINISHED = LEADING | {
    *"""and or but to of for with from at as than by into until was were is are be been i'm we're he's she's they're it's
    that's there's that who when where if because not never didn't you her has have can could always only
    just still very like""".split()
}
# They belong to what is said before them.
GOING_ON = {
    *"""of it me him them us her are were be been have can do does doesn't don't didn't always never not went said says came
    comes costs stood ago again too else off down back home what how
    why whether""".split()
}
# Behind them, a title may begin with any word; elsewhere in a clause only with those that open a phrase.
LINKS = {*"and but so because then now said says".split()}
OPENING = {
    *"""a an the my our his her their your this these both every all somebody someone something everybody people nobody
    there there's what how why where when whether who if never don't on in at under about mr mrs""".split()
}
SUBJECTS = {*"i he she we they you it my our his her the".split()}


def spoken(word):
    return word.lower().replace("’", "'")


def is_name(word):
    """Or a number in digits"""
    return word[:1].isdigit() or (word[:1].isupper() and spoken(word).split("'")[0] != "i")


def is_subject(following):
    """ "Seven Dad built a pool" is about somebody's age."""
    return any(spoken(word) in SUBJECTS or is_name(word) for word in following)


def may_begin(own, at):
    """Nor within "four hundred and twelve" """
    clause = []
    for before in range(max(0, at - WORDS_HANGING), at):
        clause = [] if own.is_marked[before] else [*clause, spoken(own.bare[before])]
    if not clause:
        return True
    last, word = clause[-1], own.bare[at]
    if last in LEADING or any(before in HANGING for before in clause) or word == "that":
        return False
    if word.split("-")[0] in FIGURES:
        return last not in ("and", *FIGURES) and not is_subject(own.bare[at + 1 : at + 2])
    return last in LINKS or spoken(word) in OPENING or is_name(word)


def may_end(own, last):
    if last == len(own.words) - 1 or own.is_marked[last]:
        return True
    return spoken(own.bare[last]) not in UNFINISHED and spoken(own.bare[last + 1]) not in GOING_ON
