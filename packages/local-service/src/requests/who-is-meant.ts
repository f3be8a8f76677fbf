import { type Word, wordsWithTagsIn } from '../english/grammar.ts'

/** "About her at the meeting", but not "her divorce" */
const POINTING =
  /(?<=^|\b(?:about|with|of|on) )(?:me|us|him|her|them)(?=\W*$| (?:at|in|on|from|during|by|and)\b)/i
const KIN = String.raw`(?:grand|great-?|step|god)*(?:ma|pa|m[ou]m(?:my)?|mother|dad(?:dy)?|father|parent|son|daughter|child|brother|sister|uncle|aunt(?:ie)?|cousin|niece|nephew|husband|wife|partner)`
const MY_KIN = new RegExp(String.raw`\b(?:my|our) (?:late )?${KIN}$`, 'i')
const NAME = String.raw`(?<name>\p{Lu}\p{L}+(?: \p{Lu}\p{L}+)*)`
/** "I'm Gunnar's granddaughter", "Margaret was my mum" */
const NAMED_KIN = [
  new RegExp(String.raw`\b(?:[Ii]['’]?m|I am|[Ww]e['’]re|[Ww]e are) ${NAME}['’]s? ${KIN}\b`, 'u'),
  new RegExp(String.raw`${NAME}(?: is| was|['’]s) (?:my|our) (?:late )?${KIN}\b`, 'u'),
]

/** "I'm the father with the fence" */
const WHO_I_AM =
  /\b(?:[Ii]['’]?m|[Ii] am|[Ww]e['’]re|[Ww]e are|[Mm]y name(?:['’]s| is)) (?=(?:the|an?|one of) |\p{Lu})/u
const END =
  /[,.;:!?()⏎–—]| (?:and|but|so) (?=(?:i|we|you|he|she|it|they|my|our|can|could|would|please)\b)| (?:who|which|that|because)\b/i

function speakerIn(text: string): string | undefined {
  const told = WHO_I_AM.exec(text)
  return told ? text.slice(told.index + told[0].length).split(END)[0] : undefined
}

const isPerson = (word: Word): boolean => word.is('Person', 'FirstName')
/** Who tells of somebody is somebody else. */
const TELLS = /^(?:told|tells?|said|says?|sent|thinks?|heard|saw|asked|mentioned)$/

/** "Margaret", "my uncle Bob" */
function peopleIn(text: string, pronoun: string): string | undefined {
  const words = wordsWithTagsIn(text)
  const other = { her: 'MaleName', him: 'FemaleName' }[pronoun]
  const isOwn = ({ plain }: Word): boolean => plain === 'my' || plain === 'our'
  const people: Word[][] = []
  for (let at = 0; at < words.length; at++) {
    if (!isOwn(words[at]!) && !isPerson(words[at]!)) continue
    const next = words.findIndex((word, place) => place > at && !word.is('Noun', 'Adjective'))
    const end = next < 0 ? words.length : next
    const named = words.slice(at, end)
    const isOther = other !== undefined && named.some((word) => word.is(other))
    if (!isOther && !TELLS.test(words[end]?.plain ?? '')) people.push(named)
    at = end - 1
  }
  const person = people.find((named) => named.some(isPerson)) ?? people[0]
  return person?.map((word) => word.text).join(' ')
}

/** A topic may only point at somebody: who that is, the message tells beside it. */
export function withWhoIsMeant(topic: string, { text, start }: { text: string; start: number }) {
  const kin = MY_KIN.test(topic)
    ? NAMED_KIN.flatMap((named) => named.exec(text)?.groups!.name ?? [])[0]
    : undefined
  if (kin) return topic.replace(MY_KIN, kin)
  const pronoun = POINTING.exec(topic)?.[0].toLowerCase()
  if (!pronoun) return topic
  const isSpeaker = pronoun === 'me' || pronoun === 'us'
  const who = isSpeaker ? speakerIn(text) : peopleIn(text.slice(0, start), pronoun)
  return who ? topic.replace(POINTING, () => who) : topic
}
