/*
 * Reads the options out of an assistant's message and decides how they may be shown and answered,
 * without any state or drawing. Labels are judged by their wording: a leading number makes them
 * sortable, and certain words in several languages make them an edit level. Options reach the
 * screen through openChoicesQuestion, which finds the question, and choiceRowsOf, which orders its
 * rows. The reply text is the link between a pick and its option throughout.
 */
import type {
  AssistantMessage,
  Conversation,
  EditStyleChoice,
  MessagePart,
} from '../../../foundation/api/index.ts'

export type ChoiceOption = Extract<MessagePart, { type: 'choices' }>['options'][number]
export type FamilyChoice = { option: ChoiceOption; family: EditStyleChoice }
export type ChoiceRow = {
  option: ChoiceOption
  isRecommended: boolean
  level: 'basic' | 'advanced' | null
}

const DEFAULT_NUMBER_LIMIT = 30
const LEADING_NUMBER = /^\s*\d+(?:[.,]\d+)?/
const PRICE_WORDS =
  /\d|min|hora|hour|heure|ora|cént|cent|euro|€|crédit|credit|pocos|few|peu|poch|pouc/i

export const beginsWithNumber = (text: string): boolean => LEADING_NUMBER.test(text)
/**
 * A decimal comma is read as a point, so "1,5 clips" counts as 1.5. A label without a number gives
 * NaN, so callers check areNumbers first.
 */
const numberOf = ({ label }: ChoiceOption): number =>
  Number(LEADING_NUMBER.exec(label)?.[0].replace(',', '.'))
const areNumbers = (options: ChoiceOption[]): boolean =>
  options.length > 1 && options.every(({ label }) => beginsWithNumber(label))

/**
 * Finds a colour inside a sentence. The word boundary rejects longer runs of digits, so eight hex
 * digits after the # are not cut to six.
 */
export const hexColorIn = (text: string): string | null =>
  /#[\da-f]{6}\b/i.exec(text)?.[0].toUpperCase() ?? null

/**
 * Unlike the search above, the whole text has to be the colour, though the # may be missing.
 */
export function normalizeHexColor(text: string): string | null {
  const digits = /^#?([\da-f]{6})$/i.exec(text.trim())?.[1]
  return digits ? `#${digits.toUpperCase()}` : null
}

function editLevelOf({ label }: ChoiceOption): ChoiceRow['level'] {
  // Tested first, so a label with words of both kinds counts as advanced.
  if (/avanz|advanc|avan[cç]|studio/i.test(label)) return 'advanced'
  return /b[aá]sic|basique|base|standard|est[aá]ndar|fast/i.test(label) ? 'basic' : null
}

/** What follows the number in a number of one's own; only clips can be counted freely. */
export function customNumberUnitOf(options: ChoiceOption[]): string | null {
  if (!areNumbers(options)) return null
  const largest = options.reduce((a, b) => (numberOf(b) > numberOf(a) ? b : a))
  // The space after the number stays in the unit: "10 clips" leaves " clips", and a new number can
  // be put straight in front.
  const unit = largest.label.replace(LEADING_NUMBER, '')
  return /clip/i.test(unit) ? unit : null
}

/** The unit is that of the largest number offered, so it says "clips". */
export const ownNumberReply = (number: number, unit: string): string =>
  `${number}${number === 1 ? unit.replace(/(clip\p{L}*)s\b/iu, '$1') : unit}`

export function choiceRowsOf(options: ChoiceOption[], numberLimit: number): ChoiceRow[] {
  const levels = options.map(editLevelOf)
  const isLevelPair = levels.length === 2 && levels.includes('basic') && levels.includes('advanced')
  const isNumeric = areNumbers(options)
  // The recommendation is fixed before sorting because it belongs to the first option as given.
  // The map also makes a new array, so the sort below leaves the caller's options in their order.
  const rows = options.map((option, index) => ({
    option,
    isRecommended: isNumeric && index === 0,
    level: isLevelPair ? levels[index]! : null,
  }))
  if (isNumeric) rows.sort((a, b) => numberOf(a.option) - numberOf(b.option))
  if (!customNumberUnitOf(options)) return rows
  // The smallest number stays even above the limit, so the list is never emptied. With 5, 3 and 10
  // clips and a limit of 4, sorting gives 3, 5, 10 and only 3 remains.
  return rows.filter(({ option }, index) => index === 0 || numberOf(option) <= numberLimit)
}

/** A level's tags say what it costs, so its detail need not. */
export function withoutPriceSentence(detail: string): string {
  // Splits behind the punctuation, so sentences keep it. "Cuts and captions. Takes 5 min." becomes
  // "Cuts and captions.", while a single sentence stays whole even if it names a price.
  const sentences = detail.trim().split(/(?<=[.!?])\s+/)
  return sentences.length > 1 && PRICE_WORDS.test(sentences.at(-1)!)
    ? sentences.slice(0, -1).join(' ')
    : detail
}

function optionsIn(message: AssistantMessage | undefined): ChoiceOption[] | undefined {
  return message?.role === 'ASSISTANT'
    ? message.parts.find((part) => part.type === 'choices')?.options
    : undefined
}

export function familyQuestionOf(message: AssistantMessage | undefined): FamilyChoice[] | null {
  return familyChoicesOf(optionsIn(message) ?? [])
}

/** Nothing unless every option names the family of an edit style. */
export function familyChoicesOf(options: readonly ChoiceOption[]): FamilyChoice[] | null {
  const choices = options.flatMap((option) =>
    option.family ? { option, family: option.family } : [],
  )
  // An option without a family was dropped above, so unequal lengths mean a mixed list. An empty
  // list gives null too.
  return choices.length > 0 && choices.length === options.length ? choices : null
}

export type ChoicesQuestion = {
  messageId: string
  options: ChoiceOption[]
  /** The options again, where they are the families of edit styles. */
  families: FamilyChoice[] | null
  pickedReply: string | null
}

/** The question that waits for an answer, or whose picked answer is being sent. */
export function openChoicesQuestion(
  messages: readonly AssistantMessage[],
  sendingText: string | null,
): ChoicesQuestion | null {
  // While an answer is being sent it may already stand last in the conversation; the question is
  // then one before it.
  const message = messages.at(sendingText !== null && messages.at(-1)?.role === 'USER' ? -2 : -1)
  const options = optionsIn(message)
  if (!message || !options) return null
  if (
    sendingText !== null &&
    !beginsWithNumber(sendingText) &&
    !options.some(({ reply }) => reply === sendingText)
  )
    return null
  // Details in options are cut at the first punctuation mark, "Big text, fast pace" to "Big text",
  // or kept whole if nothing stands before it. The families are read from the message again and
  // keep their full details.
  return {
    messageId: message.messageId,
    options: options.map((option) => ({
      ...option,
      detail: option.detail?.split(/[,.;:(]/)[0]!.trim() || option.detail,
    })),
    families: familyQuestionOf(message),
    pickedReply: sendingText,
  }
}

/** About one clip for each minute of video. */
export function choiceNumberLimit(media: Conversation['media'] = {}): number {
  // Media without a content type count as video, and those without a duration are left out.
  const durations = Object.values(media).flatMap(({ contentType, durationMs }) =>
    !contentType || contentType.startsWith('video/') ? (durationMs ?? []) : [],
  )
  // Has to come before the sum, as reduce without a starting value throws on an empty list.
  if (durations.length === 0) return DEFAULT_NUMBER_LIMIT
  const minutes = Math.floor(durations.reduce((sum, each) => sum + each) / 60_000)
  return Math.min(DEFAULT_NUMBER_LIMIT, Math.max(1, minutes))
}
