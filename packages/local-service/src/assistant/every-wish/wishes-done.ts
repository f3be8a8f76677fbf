import { setsIn } from '@kavrix/service-records'

import { type Jobs, orNothing } from '../../jobs.ts'
import { withoutJoin } from '../../requests/index.ts'
import {
  type Message,
  type StoredConversation,
  UNSAID,
} from '../conversation/conversation-shelf.ts'
import { latestTextIn, PROJECT_HEADER } from '../conversation/latest-text.ts'
import { type FoundReply, partsOf, type ReplyFinder } from '../turns/found-replies.ts'
import type { Facts } from '../wish/facts.ts'
import { type Effect, effectOf, holds, isSameEffect, newsBeside, tellsMore } from './effects.ts'
import { toldTogether, withLeftTold } from './told-together.ts'
import { isSurelyLost, wishesIn } from './wishes-counted.ts'
import { saidAlone, type SaidWish } from './wishes-said.ts'

/** Each costs some answers, for which somebody waits. */
const MOST_SAID_AGAIN = 3

/** As if the latest message had been this one */
function saying(conversation: StoredConversation, text: string): StoredConversation {
  const { messages } = conversation
  const latest = messages.at(-1)!
  const files = latest.parts.filter(({ type }) => type !== 'text')
  const message: Message = {
    ...latest,
    messageId: UNSAID,
    parts: [...files, { type: 'text', text }],
  }
  return { ...conversation, messages: [...messages.slice(0, -1), message] }
}

/** An answer, and what was written for it */
type Answered = { said: StoredConversation; reply: FoundReply }

/** As if somebody had got this answer, and gone on */
function goingOn({ said, reply }: Answered, text: string): StoredConversation {
  const latest = { ...said.messages.at(-1)!, messageId: UNSAID }
  const answer: Message = { ...latest, role: 'ASSISTANT', parts: partsOf(reply) }
  const next: Message = { ...latest, parts: [{ type: 'text', text }] }
  return { ...said, messages: [...said.messages, answer, next] }
}

/** With a wish that was said again: what that does beside all else */
type Done = Answered & { effect: Effect }

/** Says again what an answer passes over, as whoever misses it would do. */
function createSecondSaying(
  { said: conversation, reply, effect }: Done,
  findReply: (said: StoredConversation) => Promise<FoundReply>,
) {
  const { messages } = conversation
  const there = setsIn(messages).at(-1) ?? []
  const answered = async (said: StoredConversation): Promise<Answered> => {
    return { said, reply: await findReply(said) }
  }
  const whatDoes = ({ reply }: Answered): Effect | undefined => effectOf(reply, there)

  /** What comes for a clip may have come, and that have stayed. */
  const withoutReplaced = async (wish: SaidWish, now: Done): Promise<Done | undefined> => {
    const next = await answered(goingOn(now, `Take out ${wish.replaced}`))
    const whole = whatDoes(next)
    return whole && holds(whole, now.effect) && whole.out.length > now.effect.out.length
      ? { ...next, reply: toldTogether(now.reply, next.reply, messages), effect: whole }
      : undefined
  }

  /** Nothing where the wish has counted already: without it, the answer would be another one. */
  return async (wish: SaidWish, before?: Done): Promise<Done | 'left' | undefined> => {
    const now = before?.effect ?? effect
    const rest = await answered(saying(conversation, wish.rest))
    const others = whatDoes(rest)
    const isLost = others && (isSameEffect(others, effect) || isSurelyLost(wish, now))
    // What goes for a new clip may have gone, and nothing come.
    const isHalfDone = others && wish.isOfNew && !tellsMore(effect, others)
    if (!isLost && !isHalfDone && !wish.replaced) return undefined
    const alone = await answered(saying(conversation, wish.text))
    const wanted = whatDoes(alone)
    if (wanted && holds(now, wanted)) return undefined
    const isStaying = !isLost && wanted?.out.some((id) => !now.out.includes(id))
    if (isStaying) return withoutReplaced(wish, before ?? { said: conversation, reply, effect })
    if (!isLost && !(isHalfDone && wanted && tellsMore(wanted, now))) return undefined
    // What comes back at once waits for a plan.
    const isFirst = !before && !effect.isPlan && wanted?.isPlan === true
    const start = before ?? (isFirst ? alone : isLost ? rest : { said: conversation, reply })
    const next = await answered(goingOn(start, isFirst ? wish.rest : saidAlone(wish)))
    const [whole, known] = [whatDoes(next), before?.effect ?? (isLost ? others : effect)]
    // No wish brings more clips than it would by itself.
    const most = wanted ? newsBeside(wanted, known) : Number(wish.isOfNew)
    const isDone =
      whole &&
      holds(whole, known, wish.isOfLook) &&
      !isSameEffect(whole, known) &&
      newsBeside(whole, known) <= most
    // How short a clip can be is told by its own answer.
    if (!isDone) return wish.mostMs === undefined ? 'left' : undefined
    return { ...next, reply: toldTogether(start.reply, next.reply, messages), effect: whole }
  }
}

/** Of several wishes in one message, each that was passed over is done, or told to be left; of many, only the first are done. */
export function withWishesDone(
  findReply: ReplyFinder,
  factsOf: (conversation: StoredConversation) => Facts,
  jobs: Pick<Jobs, 'run'>,
): ReplyFinder {
  return async (conversation, language) => {
    const reply = await findReply(conversation, language)
    const { messages } = conversation
    const effect = effectOf(reply, setsIn(messages).at(-1) ?? [])
    if (!effect || PROJECT_HEADER.test(latestTextIn(messages))) return reply
    const sayAgain = createSecondSaying({ said: conversation, reply, effect }, (said) =>
      findReply(said, language),
    )
    const left: string[] = []
    let done: Done | undefined
    const missed = wishesIn(messages, factsOf(conversation), effect)
    for (const wish of missed.slice(0, MOST_SAID_AGAIN)) {
      // The answer that is there is worth more than none.
      const next = await orNothing(jobs, 'Doing what was passed over', sayAgain(wish, done))
      if (next === 'left') left.push(withoutJoin(wish.text))
      else done = next ?? done
    }
    const lost = missed
      .slice(MOST_SAID_AGAIN)
      .filter((wish) => isSurelyLost(wish, done?.effect ?? effect))
    left.push(...lost.map(({ text }) => withoutJoin(text)))
    return withLeftTold(done?.reply ?? reply, left, messages)
  }
}
