import { listed } from '../../english/words.ts'

/** What the audience asks, with the answers, by the name that a plan gives it. */
export const QUESTION_ROUND = 'the questions'

/** Who names more than these means certain questions: "the questions about money". */
const NAMING = listed(`question questions answer answers answering answered ask asks asked asking
  take takes taking audience audience's public crowd room viewers listeners people they everybody
  part parts bit section session segment round portion time stuff things
  the a all any some those these their of from by in at with for and where when end live`)
const ROUND = String.raw`(?:part|bit|section|session|segment|round|portion|time)s?`
const ASKED = new RegExp(
  String.raw`\bquestions\b|\bquestion(?: and answers?)? ${ROUND}\b|\b(?:audience|public|crowd|people|viewers|listeners) (?:asks?|asked|asking|${ROUND})\b`,
)

/** Several ways to write it, and the one that whoever reads messages has learnt. */
export const withQuestionsSpelt = (text: string): string =>
  text.replaceAll(/\bq ?(?:&|\+|and|n) ?a(?:'?s)?\b/gi, 'questions')

export function namesQuestionRound(said: string): boolean {
  const text = withQuestionsSpelt(said).toLowerCase().replaceAll('’', "'")
  const words = text.match(/[\p{L}\p{N}']+/gu) ?? []
  return ASKED.test(text) && words.every((word) => NAMING.has(word))
}
