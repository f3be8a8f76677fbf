import { wordsWithTagsIn } from '../../english/grammar.ts'

/** "Hi Ben," and "Dear team", in the languages of the application and next to them */
const GREETING =
  /^(?:hi|hiya|hello|hey|dear|good (?:morning|afternoon|evening|day)|hallo|moin|liebe[rs]?|hola|buenas|ciao|buongiorno|ol[áa]|oi|bonjour|salut)(?: \p{L}+)?(?:(?: \p{L}+\.?){0,3}[,!]|[.–-]?)$/iu
const CLOSING =
  /^(?:(?:with|many|kind|kindest|best|warm|warmest|all the|viele|liebe|mit freundlichen|un|cordiali|atenciosamente)\s)*(?:regards|wishes|greetings|best|cheers|thanks|thank you|thx|ty|sincerely|yours|grüße|grüssen|grüßen|saludos|gracias|saluti|grazie|obrigad[oa]|abraços|merci|danke)(?:\s(?:again|a lot|so much|very much|in advance|and \p{L}+ regards|truly|sincerely))*[\s,.!–-]*$/iu

const wordsIn = (line: string): string[] => line.match(/\p{L}[\p{L}\p{M}'’.-]*/gu) ?? []
const MOST_NAMES = 3

/** "Martina Kell" */
function isPerson(line: string): boolean {
  const words = wordsIn(line)
  const isWritten = words.length > 0 && words.length <= MOST_NAMES && !/[\d,:;!?]/.test(line)
  return (
    isWritten && /^\p{Lu}/u.test(line) && wordsWithTagsIn(line).every((word) => word.is('Person'))
  )
}

const LINKING = /^(?:of|for|and|the|at|in|de|di|da|für|und|y|e)$/
const POSTSCRIPT = /^p\.? ?s\b[\s.:–-]*/i
/** Below a name: "Head of Communications", "+41 79 555 01 02" */
const isBelowName = (line: string): boolean =>
  !POSTSCRIPT.test(line) &&
  (/@|www\.|^\+?[\d\s()/-]{7,}$/.test(line) ||
    wordsIn(line).every((word) => /^\p{Lu}/u.test(word) || LINKING.test(word)))

/** Behind an empty line, a rule or a whole sentence */
const ENDED = /^[\s–—_-]*$|[.!?]$/

/** Where somebody signs: below a closing, or with a name that stands apart and is none of several. */
function signatureIn(lines: string[]): number {
  const closing = lines.findLastIndex((line) => CLOSING.test(line))
  if (closing > 0 && isBelowName(lines[closing + 1] ?? 'nobody')) return closing
  const name = lines.findLastIndex(isPerson)
  const isApart = name > 0 && ENDED.test(lines[name - 1]!) && !lines[name - 2]?.endsWith(':')
  const isOnly = lines.filter(isPerson).length === 1
  return isApart && isOnly && lines.slice(name).every(isBelowName) ? name : lines.length
}

/** What a message says between its greeting and its signature. */
export function withoutLetterLines(message: string): string[] {
  const lines = message
    .trim()
    .split('\n')
    .map((line) => line.trim())
  const signature = signatureIn(lines)
  // "PS: square, please"
  const behind = lines.slice(signature + 1).findIndex((line) => !isBelowName(line))
  const body = [
    ...lines.slice(0, signature),
    ...(behind < 0 ? [] : lines.slice(signature + 1 + behind)).map((line) =>
      line.replace(POSTSCRIPT, ''),
    ),
  ]
  const greeting = GREETING.test(body[0]!) ? 1 : 0
  const told = body.slice(greeting).filter(Boolean)
  return told.length > 0 ? told : lines.filter(Boolean)
}
