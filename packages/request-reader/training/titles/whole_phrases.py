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
# They make a clause of what stands before them.
FINITE = {
    *"""is isn't are aren't was wasn't were weren't has hasn't have had hadn't do does doesn't don't did didn't can can't
    could couldn't will won't would wouldn't thinks loves hates wants knows says said went came got gave took made found
    told asked saw kept left lost broke wrote built bought sold put let fell held stood ran sat""".split()
}
RELATIVE = {*"who that which where when what how whose because if".split()}
# What comes behind them is told with them.
PARTING = {*"before after until while since who which whose does did do can could will would should".split()}
WHO = {*"who which whose".split()}
PRONOUNS = {*"i he she we they you it".split()}
ARTICLES = {*"the a an my your his her our their".split()}
JOINING = {*"and or but so of in on at by for with from to inside under near about into behind over".split()}
# Whoever begins behind them has only the rest of a phrase.
ENTERING = (JOINING - {"and", "or", "but", "so"}) | {*"is are was were be thing things one".split()}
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


def is_of_relative(words, at):
    """ "The hat he wore", "the night the gun didn't go off" and "the man who wore it" """
    verb = at - 1 if words[at - 1] == "ever" else at
    subject = words[verb - 1].split("'")[0] if verb > 0 else ""
    before = words[verb - 2] if verb > 1 else ""
    is_short = subject in PRONOUNS and before not in LINKS
    is_of_other = verb > 2 and before in ARTICLES and words[verb - 3] not in JOINING
    return is_short or is_of_other or any(word in RELATIVE for word in words[:verb])


def is_whole(own, first, behind):
    """What begins in the middle of a phrase makes no clause with what follows."""
    if spoken(own.bare[first]) in WHO and not own.words[-1].endswith("?"):
        return False
    if first == 0 or own.is_marked[first - 1]:
        return True
    before = spoken(own.bare[first - 1])
    if before in PARTING or spoken(own.bare[first]) in PARTING:
        return False
    if before not in ENTERING and not before.endswith(("'s", "'re", "'m")):
        return True
    phrase = []
    for at in range(first, behind):
        phrase.append(spoken(own.bare[at]))
        if own.is_marked[at]:
            break
    return all(word not in FINITE or is_of_relative(phrase, at) for at, word in enumerate(phrase) if at > 0)
