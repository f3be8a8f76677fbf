import { isDeepStrictEqual } from 'node:util'

import type { Message } from '../conversation/conversation-shelf.ts'
import type { Facts } from './facts.ts'
import type { Wish } from './wish.ts'

type Question = { name: keyof Facts; about: unknown[] }

/** What was asked of the facts, and what they said */
type Asked = Map<string, Question & { answer: unknown }>

/** What somebody wanted after some messages, and all that this depends on */
type Known = { messages: Message[]; wish: Wish; asked: Asked }

function answerTo({ name, about }: Question, facts: Facts): unknown {
  const known = facts[name]
  return typeof known === 'function' ? (known as (...all: unknown[]) => unknown)(...about) : known
}

/** The same facts, which keep what they are asked: thousands of times the same */
function remembering(facts: Facts, asked: Asked): Facts {
  const askedOnce = (name: keyof Facts, about: unknown[]): unknown => {
    const key = name + JSON.stringify(about)
    const known = asked.get(key)
    if (known) return known.answer
    const answer = answerTo({ name, about }, facts)
    asked.set(key, { name, about, answer })
    return answer
  }
  const names = Object.keys(facts) as (keyof Facts)[]
  return Object.fromEntries(
    names.map((name) => [
      name,
      typeof facts[name] === 'function'
        ? (...about: unknown[]) => askedOnce(name, about)
        : askedOnce(name, []),
    ]),
  ) as Facts
}

/** Those of some conversations, and of each one or two that are shorter */
const MOST_KEPT = 20

let kept: Known[] = []

const holdsFor = ({ messages, asked }: Known, all: Message[], facts: Facts): boolean =>
  messages.length <= all.length &&
  isDeepStrictEqual(messages, all.slice(0, messages.length)) &&
  asked.values().every((each) => isDeepStrictEqual(answerTo(each, facts), each.answer))

/**
 * What somebody wanted after all these messages: only the new ones are read, as long as everything that was looked up
 * for the others is as it was. The facts go on remembering for whatever is read next.
 */
export function wishAfterAll(
  messages: Message[],
  own: Facts,
  after: (wish: Wish, message: Message, facts: Facts) => Wish,
): { wish: Wish; facts: Facts } {
  const known = kept
    .toSorted((one, other) => other.messages.length - one.messages.length)
    .find((each) => holdsFor(each, messages, own))
  const asked: Asked = new Map(known?.asked)
  const facts = remembering(own, asked)
  const unread = messages.slice(known?.messages.length ?? 0)
  const wish = unread.reduce<Wish>(
    (before, message) => after(before, message, facts),
    known?.wish ?? { request: '', links: [] },
  )
  if (unread.length > 0)
    kept = [{ messages, wish, asked: new Map(asked) }, ...kept].slice(0, MOST_KEPT)
  return { wish, facts }
}
