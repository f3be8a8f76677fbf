"""Where a title may begin and end: src/titles/whole-phrases.ts tells the same."""

import re

FIGURES = """one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand""".split()
# "People think that a watchmaker always knows the time" doesn't say that he does.
HANGING = {*"that if whether like nobody not never didn't couldn't".split()}
WORDS_HANGING = 2
# What follows them belongs to them. No editor has parted the two.
UNFINISHED = {
    *"""the a an my your his our their this every no i he we she they i've i'd we've we'd he'd she'd they'd they've don't
    what how whole old little first last next half and or but to of for with from at as than by into until was were is
    are be been i'm we're he's she's they're it's that's there's that who when where if because not never didn't you her
    has have can could always only just still very like""".split()
}
# They belong to what is said before them.
GOING_ON = {
    *"""of it me him them us her is was are were be been have can do does doesn't don't didn't always never not went said says came
    comes costs stood ago again too else off down back home what how
    why whether that who which whose""".split()
}
# Behind them, another clause begins.
LINKS = {*"and but so because then now said says".split()}
# Within a clause, a title begins only with a thing, or with what somebody asks.
NAMED = {*"a an the my our his her their your".split()}
ASKING = {*"how why what".split()}
# Whatever follows them is only a part of what is named.
JOINED = {
    *"""of in on at by for with from to inside under near into behind over than as all when if where or until after
    before while since""".split()
}
# They make a clause of what stands before them.
FINITE = {
    *"""is isn't are aren't was wasn't were weren't has hasn't have had hadn't do does doesn't don't did didn't can can't
    could couldn't will won't would wouldn't thinks loves hates wants knows says said went came got gave took made found
    told asked saw kept left lost broke wrote built bought sold put let fell held stood ran sat""".split()
}
RELATIVE = {*"who that which where when what how whose because if".split()}
# No clause that begins with them is told by itself.
PARTING = {*"before after until while since who which whose does did do can could will would should".split()}
WHO = {*"who which whose".split()}
PRONOUNS = {*"i he she we they you it".split()}
ARTICLES = {*"the a an my your his her our their".split()}
JOINING = {*"and or but so of in on at by for with from to inside under near about into behind over".split()}
SUBJECTS = {*"i he she we they you it my our his her the".split()}


def spoken(word):
    return word.lower().replace("’", "'")


def is_name(word):
    """Or a number in digits"""
    return word[:1].isdigit() or (word[:1].isupper() and spoken(word).split("'")[0] != "i")


def is_subject(following):
    """ "Seven Dad built a pool" is about somebody's age."""
    return any(spoken(word) in SUBJECTS or is_name(word) for word in following)


def is_verb(word):
    """ "Cried into a towel" tells of nobody."""
    return word in FINITE or re.search(r"[^\W\d_]{3}(?:ed|ing)$", word)


def may_begin(own, at):
    """Nor within "four hundred and twelve" """
    clause = []
    for before in range(max(0, at - WORDS_HANGING), at):
        clause = [] if own.is_marked[before] else [*clause, spoken(own.bare[before])]
    if not clause:
        return True
    last, word = clause[-1], spoken(own.bare[at])
    if any(before in HANGING for before in clause):
        return False
    is_figure = word.split("-")[0] in FIGURES
    if is_figure and (last == "and" or is_subject(own.bare[at + 1 : at + 2])):
        return False
    if last in LINKS:
        return not is_verb(word)
    return word in ASKING or (last not in JOINED and (word in NAMED or is_figure))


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
    """Within a clause, only a thing with all that is said of it there is whole."""
    if spoken(own.bare[first]) in WHO and not own.words[-1].endswith("?"):
        return False
    if first == 0 or own.is_marked[first - 1]:
        return True
    if spoken(own.bare[first - 1]) in LINKS:
        return spoken(own.bare[first]) not in PARTING
    end = next((at + 1 for at in range(first, len(own.words)) if own.is_marked[at]), len(own.words))
    phrase = [spoken(word) for word in own.bare[first:behind]]
    following = [(at, word) for at, word in enumerate(phrase) if at > 0]
    return (
        end == behind
        and all(word not in FINITE or is_of_relative(phrase, at) for at, word in following)
        and not any(phrase[at - 1] in LINKS and (word in PRONOUNS or is_verb(word)) for at, word in following)
    )
