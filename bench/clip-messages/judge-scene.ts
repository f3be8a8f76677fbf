/*
 * Plays a marked scene and notes for each message whether the answer leads to what is marked. The
 * clips of the scene are first made through right plans, so that the messages meet real projects.
 * Each message is then really asked, and afterwards the chat is left where the next message
 * expects it. Every snapshot has to be taken before the turn it undoes.
 */
import type { Areas } from '../../packages/local-service/src/testing/own-areas.ts'
import { ask, type Chat, startChat, wayBackTo } from './chat.ts'
import { type Clip, clipTold } from './clip.ts'
import { readFilm } from './film.ts'
import type { MarkedMessage, Scene, Wanted } from './notation.ts'
import { buttonsIn, type Outcome, outcomeOf, turnedOnCard } from './outcome.ts'
import { answerWith, carryOut } from './right-answer.ts'
import { isRight } from './verdict.ts'

/** Clips stand in the notation of the marked conversations. */
export type JudgedMessage = {
  film: string
  sign: MarkedMessage['sign']
  text: string
  there: string
  wanted: string
  came: string
  isRight: boolean
  buttons: string[]
  /** One of the buttons below the answer, or the box on its card, leads to what is right. */
  isOffered: boolean
  /**
   * The time of the first answer alone, without trying the buttons.
   */
  ms: number
}

const clipsTold = (clips: Clip[], { film }: Chat): string =>
  clips.map((clip) => clipTold(clip, film)).join(' ')

function outcomeTold({ kind, clips }: Outcome, chat: Chat): string {
  if (kind === 'question') return 'ask'
  return kind === 'answer' ? 'same' : clipsTold(clips, chat)
}

/**
 * Tries each button from the same state and stops at the first right one. The outcome is read
 * before going back, while the projects it may name are as the answer left them.
 */
async function isAnyRight(buttons: string[], wanted: Wanted[], chat: Chat): Promise<boolean> {
  const goBack = wayBackTo(chat)
  for (const button of buttons) {
    const outcome = outcomeOf(await ask(chat, button), chat)
    goBack()
    if (isRight(wanted, outcome, chat.there)) return true
  }
  return false
}

async function judge(message: MarkedMessage, chat: Chat): Promise<JudgedMessage> {
  const { sign, text, mark, wanted } = message
  const startedAt = performance.now()
  const answer = await ask(chat, text)
  const ms = performance.now() - startedAt
  const outcome = outcomeOf(answer, chat)
  const buttons = buttonsIn(answer)
  const isTaken = isRight(wanted, outcome, chat.there)
  const turned = turnedOnCard(answer)
  // Without a box there are no parts, and no parts would count as a plain answer, which is right
  // for "same".
  const isOnCard = turned.length > 0 && isRight(wanted, outcomeOf(turned, chat), chat.there)
  return {
    film: chat.film.name,
    sign,
    text,
    there: clipsTold(chat.there, chat),
    wanted: mark,
    came: outcomeTold(outcome, chat),
    isRight: isTaken,
    buttons,
    isOffered: !isTaken && (isOnCard || (await isAnyRight(buttons, wanted, chat))),
    ms,
  }
}

export async function judgeScene(scene: Scene, areas: Areas): Promise<JudgedMessage[]> {
  const { film, clips, messages } = scene
  const chat = startChat(areas, readFilm(film))
  // A clip that was cut later is first made with its whole story, then cut to its lines by a
  // second plan.
  const atFirst = clips.map((clip) => (clip.isCutLater ? { ...clip, lines: undefined } : clip))
  if (clips.length > 0) await carryOut(chat, { text: `${clips.length} clips`, wanted: [atFirst] })
  if (clips.some((clip) => clip.isCutLater)) {
    await carryOut(chat, { text: 'cut them', wanted: [clips] })
    // Finished clips don't tell that they were cut, so the mark is carried over by position.
    chat.there = chat.there.map((clip, at) => ({ ...clip, isCutLater: clips[at]!.isCutLater }))
  }
  let goToStart = wayBackTo(chat)
  const judged: JudgedMessage[] = []
  for (const message of messages) {
    // A ">>" message goes on from the one before; the others begin at the start again.
    if (message.sign !== '>>') goToStart()
    const goBack = wayBackTo(chat)
    const own = await judge(message, chat)
    judged.push(own)
    if (message.sign === '--') {
      goBack()
      await carryOut(chat, message)
      // Later messages begin with this one carried out.
      goToStart = wayBackTo(chat)
    } else if (message.shown ?? !own.isRight) {
      // The next message may be about the plan that should be there, or about a wrong one.
      goBack()
      answerWith(chat, message.text, message.shown ?? message.wanted[0]!)
    }
  }
  return judged
}
