import { countNamed } from '../../../../requests/index.ts'
import { GOING } from '../../message/planned-clips.ts'
import { namesNone } from '../../named-clips/named-clips.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { CLOSING } from './joining-said.ts'
import { namesListedIn } from './names-listed.ts'

/** Whether words name a story, and not only clips in general */
export const namesSome = (text: string): boolean =>
  namesListedIn(text).some((each) => !namesNone(each.text))

/** "The chair one is lovely, put it first…" */
const REMARK =
  /^\W*(?:(?:i )?(?:love|like) )?(?<name>(?:the|my|our) [^,.;!?]{2,40}?)(?: (?:is|was|looks|sounds)\b|[!.]*$)/iu
const IT =
  /(?<!\b(?:after|before|behind|in|into|of|on|to) )\bit\b|(?<=\bwith )that\b(?=\W*(?:,|$))/iu

/** An order with what "it" means by the remark right before it */
export function withNamed(order: string, remark = ''): string | undefined {
  const { name } = (!GOING.test(remark) && REMARK.exec(remark)?.groups) || {}
  return name && IT.test(order) ? order.replace(IT, name) : undefined
}

const THOSE =
  /\b(?:both(?: of (?:them|these|those))?|(?:these|those|the) (?<count>two|three|four)(?! \p{L}+s\b)(?: stories| of them)?)\b/iu

/** Whether a text says nothing but these names */
const isList = (text: string, names: string[]): boolean =>
  !/\p{L}{4}/u.test(names.reduce((left, name) => left.replace(name, ''), text))

/** "…, the flood, the same told by her sister, and put these two together": an order with what it points to, and without the orders for these */
export function withThoseNamed(order: string, others: string[]): string | undefined {
  const { 0: those, groups } = THOSE.exec(order) ?? {}
  const count = those ? (countNamed(groups!.count ?? 'both') ?? 0) : 0
  if (!those || count < 2 || namesSome(order.slice(0, CLOSING.exec(order)?.index))) return undefined
  // "Goose and swan. Could you put those two together?"
  const last = others.at(-1) ?? ''
  const listed = namesListedIn(last).map((name) => name.text)
  if (listed.length === count && isList(last, listed)) {
    others.pop()
    return order.replace(those, listed.join(' and '))
  }
  const names = others.slice(-count).flatMap((each) => {
    const [name, other] = namesListedIn(each)
    return name && !other && tellingIn(name.text).length > 0 ? name.text : []
  })
  if (names.length !== count) return undefined
  others.splice(-count)
  return order.replace(those, names.join(' and '))
}
