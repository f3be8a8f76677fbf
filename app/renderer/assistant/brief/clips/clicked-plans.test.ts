/*
 * Plays chats with a test service and checks that a run delivers exactly what the card promised,
 * clip by clip and credit by credit. Messages, clicks and new titles are drawn by a seeded pick,
 * so a failing seed can be repeated, and its log tells people how to do the same by hand. The
 * promise is read from the plan, the delivery from the documents of the finished clips; both
 * become the same simple form of title, shape and spoken words. A separate test covers the card
 * for choosing by hand.
 */
import { readEditorDocument, ticksToSeconds } from '@kavrix/editor-document'
import { keptRangeOf, mainVideoClips } from '@kavrix/editor-document/kept-ranges'
import { afterAll, beforeAll, expect, test } from 'vitest'

import {
  type AgentBrief,
  type Aspect,
  doesAnything,
  type Project,
  shownBy,
  standingAfter,
  uncounted,
} from '../../../foundation/api/index.ts'
import {
  startTestService,
  type TestService,
} from '../../../foundation/api/testing/signed-in-domain.ts'
import { choosableClips, withClipToggled } from './chosen-clips.ts'
import { formerClips } from './chosen-former.ts'
import { shapeOf } from './clip-shapes.ts'
import { type Card, CLICKS, type Pick, planOn, planShownOn } from './testing/card-clicks.ts'
import { startStorytellerChat } from './testing/storyteller-chat.ts'

/**
 * One service serves all tests here; they keep apart by each starting a chat under an account of
 * its own.
 */
let service: TestService
beforeAll(async () => {
  service = await startTestService()
})
afterAll(() => service.stop())

const OPENINGS = [
  '3 clips please',
  '4 short clips, square',
  'three funny ones, wide',
  'a summary of about a minute',
  'a trailer of 30 seconds',
]
/**
 * Drawn from on every turn but the first, so they also come right after a run, or when there is no
 * card.
 */
const MESSAGES = [
  'one more',
  'make the first one square',
  'put the first two together into one video',
  'all of them also wide, keep the upright ones',
  'the last one can go',
  'replace the second',
  'a bit shorter please',
  'bring the last one back',
  'the last one first',
  'Choose by hand',
]
const TURNS = 6
/**
 * Between none and this many clicks follow a message.
 */
const MOST_CLICKS = 4

/** A clip as people see it */
type Shown = { title: string; shape: Aspect; says: string }

/**
 * Reads the finished document rather than the plan, so that the words are those which really are
 * in the cut.
 */
async function shownIn(project: Project): Promise<Shown> {
  const document = readEditorDocument(await (await fetch(project.document.url)).json())
  const { transcripts = {} } = document.project.captions ?? {}
  const words = mainVideoClips(document).flatMap((clip) => {
    const { startTime, endTime } = keptRangeOf(clip)
    // A film without a transcript adds no words.
    return (transcripts[clip.video.assetId] ?? []).filter(({ startTicks, endTicks }) => {
      // A word belongs to the range that holds its middle, with the end left out. One from 9.8 to
      // 10.4 seconds has its middle at 10.1, so it counts for a range that starts at 10 and not
      // for one that ends there. Cuts through a word thus neither lose nor double it.
      const middle = ticksToSeconds((startTicks + endTicks) / 2)
      return middle >= startTime && middle < endTime
    })
  })
  const says = words.map(({ text }) => text).join(' ')
  // Titles go through uncounted here and in promisedBy, for both sides to compare alike.
  return { title: uncounted(project.title), shape: shapeOf(project), says }
}

/** The clips that are there once a plan is carried out, by its card */
function promisedBy(card: Card): Promise<Shown[]> {
  const plan = planShownOn(card)
  const made = shownBy(plan)
  return Promise.all(
    standingAfter(plan).map((each) => {
      // A string is the id of a finished clip that stays as it is, so its own document is read; a
      // number is a place in the list of what the plan makes.
      if (typeof each === 'string') return shownIn(card.projects[each]!)
      const { title, aspect: shape, story } = made[each]!
      // Sentences that were clicked away remain in the story and must not count as promised.
      const said = story?.sentences.flatMap(({ text, isSaid }) => (isSaid ? text : []))
      // Of some, the card tells no sentences.
      return { title: uncounted(title), shape, says: said?.join(' ') ?? expect.any(String) }
    }),
  )
}

/** A clip that is there already comes no second time. */
const eachOnce = (clips: Shown[]): Shown[] => [
  ...new Map(clips.map((clip) => [JSON.stringify(clip), clip])).values(),
]

/** Always the same choices for the same seed */
function createPick(seed: number): Pick {
  // Seed 1 starts at 7919. Its first draw makes the state 382258049, which leaves 4 when divided
  // by the five openings, so that run begins with the trailer.
  let state = seed * 7_919
  return (list) => {
    state = (state * 48_271) % 2_147_483_647
    // An empty list gives undefined, but the state has moved on by then, so every call counts for
    // the draws that follow.
    return list[state % list.length]
  }
}

/** What was chosen, for people to do the same */
const nameOf = (choice: unknown): string =>
  /"title":("[^"]*")/.exec(JSON.stringify(choice) ?? '')?.[1] ?? String(choice)

type Offer = { told: string; brief: AgentBrief }

/** All that a card offers now, each with what it shows then */
const offersOf = (card: Card, pick: Pick): Offer[] =>
  Object.entries(CLICKS).flatMap(([name, click]) => {
    // Collects the names of what this click picked, for the log.
    const chosen: string[] = []
    // Each kind of click is tried out on the card and draws its choices, although just one offer
    // is taken afterwards. Changing the entries of CLICKS or their order therefore changes what
    // the seeds play.
    const brief = click(card, (list) => {
      const choice = pick(list)
      chosen.push(nameOf(choice))
      return choice
    })
    // A click that isn't possible on this card gives no brief and is left out.
    return brief ? { told: [name, ...chosen].join(', '), brief } : []
  })

test('whoever wants to choose by hand gets a card that does nothing yet, and offers all there is', async () => {
  const chat = await startStorytellerChat(service, 'by-hand@kavrix.test')
  const first = await chat.say('3 clips please')
  const { clips } = await chat.start(first!)
  await chat.say('the second one can go')
  const card = (await chat.say('hm, let me choose myself'))!
  const { original, projects, sets } = card
  // Nothing is planned yet, but there are more than three moments to choose from.
  expect([doesAnything(original), original.others!.length > 3]).toEqual([false, true])
  // The second clip, which was let go in the chat, can still be brought back.
  expect(formerClips(original, sets, projects)).toMatchObject([{ projectId: clips[1]!.projectId }])
  // Each clip is clicked in on the untouched original, not on top of the one before.
  const made = choosableClips(original, projects).map(({ projectId }) =>
    withClipToggled(original, projectId, original, projects),
  )
  // Each click must make its own clip the first result, and together they must be the latest set
  // in its order.
  expect(made.map((plan) => plan?.results?.[0]?.projectId)).toEqual(sets.at(-1))
})

test.each([1, 2, 3, 4, 5, 6])(
  'a run makes what the card of its plan shows, whatever is clicked there (%i)',
  async (seed) => {
    const pick = createPick(seed)
    const chat = await startStorytellerChat(service, `clicks-${seed}@kavrix.test`)
    const log: string[] = []
    // Unset until a message brings a card, and again after each run.
    let card: Card | undefined
    for (let turn = 0; turn < TURNS; turn++) {
      const text = pick(turn === 0 ? OPENINGS : MESSAGES)!
      log.push(`“${text}”`)
      card = await chat.say(text, card)
      if (!card) continue
      // Draws a number from 0 to 4 and counts it down.
      for (let left = pick([...Array(MOST_CLICKS + 1).keys()])!; left > 0; left--) {
        const { told, brief }: Offer = pick(offersOf(card, pick))!
        log.push(told)
        // Only the brief changes, and the next offers are worked out from it.
        card = { ...card, brief }
      }
      // There is no clip to rename before the first run. Renaming happens outside the card, which
      // must then promise the new title.
      const clip = pick(Object.values(card.projects))
      if (clip) {
        const title = `Take ${turn}`
        log.push(`“${clip.title}” is called “${title}”`)
        card = await chat.rename(card, clip.projectId, title)
      }
      // The card stays for the next turn, where further messages may give it something to do.
      if (!doesAnything(planOn(card))) continue
      // Must be read before the run starts, as clips that stay are fetched in the state they have
      // at that moment.
      const promised = eachOnce(await promisedBy(card))
      const { clips, cost, charged } = await chat.start(card)
      const came = eachOnce(await Promise.all(clips.map(shownIn)))
      // Compares the order of the clips too, and shows the whole log when it fails.
      expect({ clips: came, credits: charged }, log.join('\n')).toEqual({
        clips: promised,
        credits: cost,
      })
      log.push('start')
      // The plan is carried out, so the next message must not build on it.
      card = undefined
    }
  },
)
