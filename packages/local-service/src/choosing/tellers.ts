/** So many sentences of a story greet. */
const GREETING = 3

/** "Good evening, I'm Tobias's grandmother, Hannelore", "So, I'm the husband" */
const INTRODUCTION =
  /\b(?:I['’]m|I am|[Mm]y name(?:['’]s| is)|it['’]s me,) (?:(?<name>\p{Lu}\p{L}+)(?=[,.]| and\b|$)|\p{Lu}\p{L}+['’]s \p{L}+, (?<named>\p{Lu}\p{L}+)|(?<role>the \p{L}+)(?=,))/u

/** Who tells a story, by the name that they say as it begins */
export function tellerOf(story: { text: string }[]): string | undefined {
  const opening = story.slice(0, GREETING).map(({ text }) => text)
  const { name, named, role } = INTRODUCTION.exec(opening.join(' '))?.groups ?? {}
  return name ?? named ?? role
}
