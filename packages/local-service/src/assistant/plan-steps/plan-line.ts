import { isDeepStrictEqual } from 'node:util'

import type { Brief } from '../../runs/brief.ts'
import type { Message, MessagePart } from '../conversation/conversation-shelf.ts'
import { REPLIES } from '../replies.ts'
import { takesOffer } from '../wish/clip-titles/titles-back.ts'
import type { Offer } from '../wish/offer.ts'
import { isToChoose } from './choosing.ts'
import { namesPlan, type Step, stepIn } from './steps-said.ts'

/** A conversation as if nobody had said what they have taken back */
export type PlanLine = {
  messages: Message[]
  /** The plan that the latest message goes to, where it says nothing else, and which way */
  shown?: { message: Message; way: Way }
  /** The latest message goes to another plan, and there is none. */
  isLost: boolean
  /** Where somebody may go from the open plan */
  ways: Way[]
}

export type Way = Exclude<NonNullable<Offer['step']>, 'choose'>

/** A message as it counts, or nothing of it but the files that it has brought */
type Entry = { message: Message; isOut: boolean }

export const planIn = ({ parts }: Message) => parts.find((part) => part.type === 'brief')

const briefIn = (message: Message): Brief | undefined => planIn(message)?.brief

/** With a run, or with clips that were put together, whatever was planned before is done. */
const isEnd = ({ parts }: Message): boolean =>
  parts.some((part) => part.type === 'run' || (part.type === 'projects' && part.clips))

const isSame = (one: Entry, other?: Entry): boolean =>
  other !== undefined && isDeepStrictEqual(briefIn(one.message), briefIn(other.message))

/** Where the plans stand that have led to the open one, with that as the last; what only shows a plan again is none. */
function plansIn(entries: Entry[]): number[] {
  const start = entries.findLastIndex(({ message, isOut }) => !isOut && isEnd(message)) + 1
  const places = entries.flatMap(({ message, isOut }, at) =>
    at >= start && !isOut && briefIn(message) ? at : [],
  )
  return places.filter((at, n) => !isSame(entries[at]!, entries[places[n + 1] ?? -1]))
}

const textOf = ({ parts }: Message): string =>
  parts.flatMap((part) => (part.type === 'text' ? part.text : [])).join('\n')

/** Buttons that lead to other plans are read here, and nowhere else. */
const withoutSteps = (message: Message): Message => ({
  ...message,
  parts: message.parts.flatMap((part): MessagePart[] => {
    if (part.type !== 'choices') return [part]
    const options = part.options.filter((each: Partial<Offer>) => !each.step)
    return options.length > 0 ? [{ ...part, options }] : []
  }),
})

function withRest(message: Message, rest: string): Message {
  const files = message.parts.filter(({ type }) => type !== 'text')
  return { ...message, parts: [...files, { type: 'text', text: rest }] }
}

/** Where a message leads among the plans: "undo" may be said of a new title, and "redo the last one" of a clip. */
function stepSaid(text: string, before: Message | undefined, isAnyTaken: boolean) {
  const options = (before?.parts ?? []).flatMap((part) =>
    part.type === 'choices' ? part.options : [],
  )
  const step = takesOffer(text, options) ? undefined : stepIn(text)
  return step && (step.by < 0 || isAnyTaken || namesPlan(text)) ? step : undefined
}

/** Goes from plan to plan, and keeps what that takes back: each time all that was said since the plan before. */
function createSteps(entries: Entry[]) {
  const taken: Entry[][] = []
  const back = (): boolean => {
    const before = plansIn(entries).at(-2)
    if (before === undefined) return false
    const since = entries.slice(before + 1).filter(({ isOut }) => !isOut)
    for (const entry of since) entry.isOut = true
    taken.push(since)
    return true
  }
  const forward = (): boolean => {
    const next = taken.pop()
    for (const entry of next ?? []) {
      entry.isOut = false
      // It follows what was said since.
      entries.splice(entries.indexOf(entry), 1)
      entries.push(entry)
    }
    return next !== undefined
  }
  return {
    taken,
    /** Whether there was any plan to go to */
    go({ by }: Step): boolean {
      let count = 0
      while (count < Math.abs(by) && (by < 0 ? back() : forward())) count++
      return count > 0
    },
  }
}

/** Whoever goes back to a plan goes on from there, and may go forward again until they want something else of it. */
export function planLineOf(messages: Message[]): PlanLine {
  const entries: Entry[] = []
  const { taken, go } = createSteps(entries)
  const openPlan = (): Entry | undefined => entries[plansIn(entries).at(-1) ?? -1]
  let shown: { entry: Entry; way: Way } | undefined
  let lost: Entry | undefined
  for (const [at, message] of messages.entries()) {
    const entry: Entry = { message: withoutSteps(message), isOut: false }
    const brief = briefIn(message)
    if (message.role === 'USER' && isToChoose(textOf(message), messages.slice(0, at))) {
      shown = lost = undefined
      // Its answer is a plan like any other.
      if (at < messages.length - 1) entry.isOut = true
      else entry.message = withRest(message, REPLIES.steps.buttons.choose)
    } else if (message.role === 'USER') {
      const step = stepSaid(textOf(message), messages[at - 1], taken.length > 0)
      const isStep = step !== undefined && go(step)
      const isShown = isStep && !step.rest
      shown = isShown ? { entry: openPlan()!, way: step.by < 0 ? 'back' : 'forward' } : undefined
      lost = step && !isStep && !step.rest ? entry : undefined
      if (isShown) entry.isOut = true
      else if (isStep) entry.message = withRest(entry.message, step.rest)
    } else if (shown && brief) {
      // Its card may have been changed since.
      shown.entry.message = entry.message
      entry.isOut = true
      shown = undefined
    } else if (isEnd(message) || (brief && !isSame(entry, openPlan()))) taken.length = 0
    else if (lost && !brief) lost.isOut = entry.isOut = true
    entries.push(entry)
  }
  const ways: Way[] = []
  if (plansIn(entries).length > 1) ways.push('back')
  if (taken.length > 0) ways.push('forward')
  return {
    messages: entries.flatMap(({ message, isOut }) => {
      const parts = isOut ? message.parts.filter(({ type }) => type === 'media') : message.parts
      return parts.length > 0 ? [{ ...message, parts }] : []
    }),
    shown: shown && { message: shown.entry.message, way: shown.way },
    isLost: lost !== undefined,
    ways,
  }
}
