type Range = { start: number; end: number }

/** A text without some of its words, or with others in their place; these are given in their order. */
export const respelt = <Words extends Range>(
  text: string,
  all: Words[],
  spell: (words: Words) => string = () => '',
): string =>
  all.reduceRight(
    (left, words) => left.slice(0, words.start) + spell(words) + left.slice(words.end),
    text,
  )
