import { listed } from '../../english/words.ts'
import { namesQuestionRound } from './question-round.ts'

/** What is asked in an interview, by the name that a plan gives it. */
export const ASKER = "the interviewer's questions"

/** Who names more than these means something else: "the host family". */
const NAMING =
  listed(`the a my our your his her their me who that what is are one person man woman guy lady
  part parts bit bits where when from of by at start beginning all any just only best own voice voices stuff things
  says say said saying talks talk talking speaks speak speaking asks ask asking asked interviewing
  host hosts host's interviewer interviewers interviewer's presenter presenter's moderator moderator's
  journalist journalist's reporter reporter's question questions
  answer answers answering answered reply replies response responses guest guest's interviewee interviewee's he she they`)
const ASKING =
  /\b(?:hosts?|interviewers?|presenter|moderator|journalist|reporter)\b|\b(?:my|his|her|your) (?:own )?questions?\b|^the question(?: at the (?:start|beginning))?$|\b(?:who|person|me|one|man|woman|guy|lady|voice)\b.* (?:ask|interview)\p{L}*/iu
const ANSWERING = /\b(?:answer(?:s|ing)?|repl(?:y|ies)|responses?)\b/i
const GUEST = /\b(?:guest|interviewee)\b|^what (?:he|she|they) (?:says?|said)$/i
const ALONE = /\b(?:only|just|alone|(?:nobody|no one|nothing) (?:but|else))\b/i

const isOnlyNamed = (text: string): boolean =>
  (
    text
      .toLowerCase()
      .replaceAll('’', "'")
      .match(/[\p{L}']+/gu) ?? []
  ).every((word) => NAMING.has(word))

/** "The host", "her questions" */
export const namesAsker = (said: string): boolean =>
  ASKING.test(said) && isOnlyNamed(said) && !ANSWERING.test(said)

/** "The questions", "the host" */
export const namesQuestions = (said: string): boolean =>
  namesQuestionRound(said) || namesAsker(said)

/** "His answers", "the guest" */
export const namesAnswers = (said: string): boolean =>
  (ANSWERING.test(said) || GUEST.test(said)) && isOnlyNamed(said)

/** "Only the guest", but not "a clip of the guest" */
export const wantsAnswers = (said: string, message: string): boolean =>
  namesAnswers(said) && (ANSWERING.test(said) || ALONE.test(message))
