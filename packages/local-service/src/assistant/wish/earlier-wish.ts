import { isDeepStrictEqual } from 'node:util'

import { type Message, UNSAID } from '../conversation/conversation-shelf.ts'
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

/** A message is gone through several times while it is answered, and next time belongs to those before. */
const MOST_KEPT = 40

/** Of what nobody has said, nobody goes on: it takes the place of no conversation. */
const kept: Record<'said' | 'unsaid', Known[]> = { said: [], unsaid: [] }

const holdsFor = ({ messages, asked }: Known, all: Message[], facts: Facts): boolean =>
  messages.length <= all.length &&
  isDeepStrictEqual(messages, all.slice(0, messages.length)) &&
  asked.values().every((each) => isDeepStrictEqual(answerTo(each, facts), each.answer))

/**
 * What somebody wants after all these messages: only the new ones are read, as long as everything that was looked up for
 * the others is as it was.
 */
export function wishAfterAll(
  messages: Message[],
  own: Facts,
  after: (wish: Wish, message: Message, facts: Facts) => Wish,
): Wish {
  const known = [...kept.said, ...kept.unsaid]
    .toSorted((one, other) => other.messages.length - one.messages.length)
    .find((each) => holdsFor(each, messages, own))
  const asked: Asked = new Map(known?.asked)
  const facts = remembering(own, asked)
  let wish: Wish = known?.wish ?? { request: '', links: [] }
  for (let count = (known?.messages.length ?? 0) + 1; count <= messages.length; count++) {
    wish = after(wish, messages[count - 1]!, facts)
    // Whatever the last one asks may be known by the next time.
    if (count < messages.length - 1) continue
    const next = { messages: messages.slice(0, count), wish, asked: new Map(asked) }
    const shelf = next.messages.some(({ messageId }) => messageId === UNSAID) ? 'unsaid' : 'said'
    kept[shelf] = [next, ...kept[shelf]].slice(0, MOST_KEPT)
  }
  return wish
}
