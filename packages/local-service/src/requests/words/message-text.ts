import { withoutLetterLines } from './letter-lines.ts'

/** "This is the script I followed:", in the languages of the application */
const SCRIPT_HEADING =
  /(?:^|[\n.!?])[^\n.!?]*\b(?:script|transcript|gui[oó]n|copione|roteiro)\b[^\n.!?]*:[^\S\n]*\n/iu

/** Where a script begins that somebody reads from; all of it is quoted. */
function scriptStartOf(text: string): { heading: number; script: number } | undefined {
  const found = SCRIPT_HEADING.exec(text)
  if (!found) return undefined
  const mark = /^[\n.!?]/.test(found[0]) ? 1 : 0
  return { heading: found.index + mark, script: found.index + found[0].length }
}

/** A request grows line by line; a script stays the last thing in it. */
export function withAddition(request: string, text: string): string {
  const start = scriptStartOf(request)
  if (!start) return `${request}\n${text}`
  const wishes = [request.slice(0, start.heading).trimEnd(), text].filter(Boolean)
  return `${wishes.join('\n')}\n${request.slice(start.heading).trimStart()}`
}

/** The lines of a script that came with a request. */
export function scriptIn(request: string): string | undefined {
  const start = scriptStartOf(request)
  return start && request.slice(start.script)
}

export const withoutScript = (request: string): string =>
  request.slice(0, scriptStartOf(request)?.heading).trimEnd()

/** Only several messages are lines of their own, and only a plan's own lines have curly quotes. */
const inOneLine = (text: string): string =>
  withoutLetterLines(text.replaceAll(/[“”]/g, '"')).join(' ⏎ ')

/** What people type in a hurry, as whoever reads messages knows it */
const SHORT_FORMS: [RegExp, string][] = [
  [/\b(?:thx|thnx|tnx|thanx)\b/gi, 'thanks'],
  [/\bw\/o\b/gi, 'without'],
  [/\bw\/(?= )/gi, 'with'],
]

export const inFullWords = (text: string): string =>
  SHORT_FORMS.reduce((left, [short, full]) => left.replaceAll(short, full), text)

/** A message as one line; only several messages are lines of their own, and a script keeps its own. */
export function messageLineOf(message: string): string {
  const start = scriptStartOf(message)
  if (!start) return inOneLine(message)
  const request = inOneLine(message.slice(0, start.heading))
  return withAddition(message.slice(start.heading).trimStart(), request)
}

export const linksIn = (text: string): string[] => text.match(/https?:\/\/\S+/g) ?? []
