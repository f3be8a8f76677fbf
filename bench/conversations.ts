/**
 * Whether a long conversation is as quick as a short one in the running application, and whether
 * opening many leaves anything behind. Work is the page thread's own time, which other programs on
 * the machine hardly lengthen. Run with `node bench/conversations.ts`.
 */
import { videoFixture } from '@kavrix/desktop-media/testing'

import { parseMessageText } from '../app/renderer/assistant/message-text/message-markup.ts'
import { openKavrix } from '../e2e/open-kavrix.ts'
import { readerOf } from '../e2e/service-reader.ts'
import { medianOf, medianOfRuns, report } from './report.ts'

const ROUNDS = 9
const PIECES = 60
/**
 * Slow enough for the progress bar to move in steps that uploadStep can count: 100,000 bytes take
 * 2.5 seconds.
 */
const UPLOAD_BYTES_PER_SECOND = 40_000

/** Gives each conversation the earlier messages that `lengths` names, and lets `answer` stream. */
const SCRIPTED_SERVICE = String.raw`{
  const ask = fetch
  const TEXT = 'Each clip gets:\n\n- a **hook** in its first seconds\n- captions that follow the speech'
  const messageOf = (seq, role, text, clientMessageId = null) =>
    ({ messageId: 'm' + seq, seq, role, clientMessageId, parts: [{ type: 'text', text }], createdAt: '2026-01-01T00:00:00Z' })
  let seq = 1000
  window.lengths = {}
  window.fetch = async (...request) => {
    const asked = new Request(...request)
    const [, id, isTurn] = /conversations\/([\w-]+)(\/messages)?$/.exec(asked.url) ?? []
    if (!id) return ask(asked)
    if (!isTurn) {
      const stored = await (await ask(asked)).json()
      const earlier = Array.from({ length: lengths[id] }, (_, index) =>
        messageOf(index - lengths[id] + 1 + 500, index % 2 ? 'ASSISTANT' : 'USER', index % 2 ? TEXT : 'One more, please'))
      const later = stored.messages.map((message) => ({ ...message, seq: message.seq + 500 }))
      return Response.json({ ...stored, title: id, collections: [{ collectionId: id }], messages: [...earlier, ...later] })
    }
    const { clientMessageId, parts: [{ text }] } = await asked.clone().json()
    if (!text) return ask(asked)
    const body = new ReadableStream({ start(stream) {
      const send = (event, data) => stream.enqueue(new TextEncoder().encode('event: ' + event + '\ndata: ' + JSON.stringify(data) + '\n\n'))
      window.answer = async (pieces) => {
        window.answer = undefined
        send('message', messageOf(++seq, 'USER', text, clientMessageId))
        for (let piece = 0; piece < pieces; piece++) {
          send('delta', { text: 'word ' })
          await new Promise(requestAnimationFrame)
        }
        window.finish = () => (send('done', messageOf(++seq, 'ASSISTANT', 'word '.repeat(pieces))), stream.close())
      }
    } })
    return new Response(body, { headers: { 'content-type': 'text/event-stream' } })
  }
}`

/**
 * One run is three parses of nearly the same text, so the figure is their sum. That doesn't matter
 * to the comparison, as prose and markers are measured alike.
 */
const parsing = (text: string) =>
  medianOfRuns(ROUNDS, () => {
    const start = performance.now()
    // A stream drops the markers at its very end.
    parseMessageText(`${text}a`, true)
    parseMessageText(text, true)
    parseMessageText(text, false)
    return performance.now() - start
  })

/**
 * 20 characters 1,500 times are 30,000, the same length as the runs of markers below.
 */
const prose = await parsing('Some words to read. '.repeat(1500))
// Goes through the two characters one by one. A long run of openers that never close is the hard
// case: a parser that looked ahead from each of them to the end would need time that grows with
// the square of the length.
for (const marker of '[*')
  report(`ms for parsing 30,000 "${marker}"`, 10, await parsing(marker.repeat(30_000)), prose)

await using kavrix = await openKavrix()
await kavrix.signIn('koala@kavrix.test')
const { page } = kavrix
page.setDefaultTimeout(120_000)
await page.addInitScript(SCRIPTED_SERVICE)
const read = await readerOf(page)
const session = await page.context().newCDPSession(page)
await session.send('Performance.enable', { timeDomain: 'threadTicks' })

async function metric(name: string): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics')
  return metrics.find((each) => each.name === name)!.value
}

/**
 * TaskDuration only ever adds up and is given in seconds, so the work is a difference times 1000:
 * from 1.200 to 1.212 is 12 ms. Whatever else the page's thread does during `act` is counted with
 * it.
 */
async function workOf(act: () => Promise<unknown>): Promise<number> {
  const before = await metric('TaskDuration')
  await act()
  return ((await metric('TaskDuration')) - before) * 1000
}

async function conversationOf(length: number): Promise<string> {
  const { conversationId } = await read<{ conversationId: string }>('assistant/conversations', {
    method: 'POST',
    body: {},
  })
  // Has to be set before the conversation is opened, because the scripted fetch reads it when the
  // page asks. A length of 2 gives earlier messages with seq 499 and 500, and the stored ones are
  // moved up by 500 to follow them.
  await page.evaluate(`lengths['${conversationId}'] = ${length}`)
  return conversationId
}

/** Within the page, as a link does; ends with the frame that shows the thread. */
const open = (id: string) =>
  page.evaluate(`new Promise((resolve) => {
    history.replaceState(history.state, '', '/assistant/${id}')
    dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
    requestAnimationFrame(function look() {
      if (document.title.includes('${id}')) setTimeout(resolve)
      else requestAnimationFrame(look)
    })
  })`)

/** From a key's press to the end of the frame that shows `isShown`. */
async function timeToPaint(key: string, isShown: string): Promise<number> {
  // `void` keeps evaluate from waiting for the promise, which would never settle as the key is
  // pressed only afterwards. The listener is thus in place before the press. Each frame checks the
  // condition, and the task posted from the frame that meets it runs once that frame's callbacks
  // are over. The event's timeStamp and performance.now() share one origin.
  await page.evaluate(`void (window.painted = new Promise((resolve) => {
    addEventListener('keydown', ({ timeStamp }) => requestAnimationFrame(function look() {
      if (!(${isShown})) return requestAnimationFrame(look)
      scheduler.postTask(() => resolve(performance.now() - timeStamp), { priority: 'user-blocking' })
    }), { once: true, capture: true })
  }))`)
  await page.keyboard.press(key)
  return page.evaluate<number>('window.painted')
}

async function turn() {
  // Random, so that the search for the bubble cannot match a message of another turn.
  const words = crypto.randomUUID()
  await page.locator('textarea').fill(words)
  // The condition holds in the first frame, so this is the plain cost of a key. It also adds the
  // `a` that the bubble's text is expected to end with.
  const key = await timeToPaint('a', 'true')
  const bubble = await timeToPaint(
    'Enter',
    `[...document.querySelectorAll('p')].some((p) => p.textContent === '${words}a')`,
  )
  // The scripted service sets `answer` when the message arrives, and clears it once called, so an
  // earlier turn's function is not taken for this one.
  while (await page.evaluate('!window.answer')) await page.waitForTimeout(10)
  // Sends one piece per frame and resolves after the last, so dividing by PIECES gives the work of
  // one piece. Ending the answer comes after it and is not counted.
  const piece = (await workOf(() => page.evaluate(`answer(${PIECES})`))) / PIECES
  await page.evaluate('finish()')
  await page.locator('[data-streaming=true]').waitFor({ state: 'detached' })
  return { key, bubble, piece }
}

async function uploadStep(seconds: number): Promise<number> {
  await kavrix.chooseFiles([await videoFixture({ width: 640, height: 360, seconds })])
  // Takes the file from the element with the id `chosen` and drops it on the text field. The
  // element is removed, so that a later upload finds its own. The event bubbles, so a handler
  // further up receives it too.
  await page.evaluate(`{
    const [dataTransfer, chosen] = [new DataTransfer(), document.getElementById('chosen')]
    dataTransfer.items.add(chosen.files[0])
    chosen.remove()
    document.querySelector('textarea').dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
  }`)
  await page.getByRole('button', { name: 'Send' }).click()
  // The script below looks the bar up once and needs it to exist.
  await page.locator('[role=status] [role=progressbar]').waitFor()
  let steps = 0
  const work = await workOf(async () => {
    // Counts the observer's calls, so changes made within one task count as one step. It ends when
    // the bar has left the document.
    steps = await page.evaluate<number>(`new Promise((resolve) => {
      const bar = document.querySelector('[role=status] [role=progressbar]')
      let steps = 0
      new MutationObserver(() => steps++).observe(bar, { attributeFilter: ['aria-valuenow'] })
      setTimeout(function look() { bar.isConnected ? setTimeout(look, 50) : resolve(steps) })
    })`)
  })
  return work / steps
}

async function measure(length: number, videoSeconds: number) {
  let id = ''
  const opening = await medianOfRuns(ROUNDS, async () => {
    // Each timed opening starts from a short conversation and leads to one that was just created,
    // so the runs start alike and none reopens a thread seen before.
    await open(await conversationOf(2))
    id = await conversationOf(length)
    return workOf(() => open(id))
  })
  const turns: Awaited<ReturnType<typeof turn>>[] = []
  for (let round = 0; round < ROUNDS; round++) {
    // A new conversation for each turn keeps the length as asked, where repeated turns would make
    // one thread grow.
    await open(await conversationOf(length))
    turns.push(await turn())
  }
  const middle = (name: keyof (typeof turns)[number]) => medianOf(turns.map((each) => each[name]))
  // Goes back to the conversation of the last timed opening, which no turn has lengthened.
  await open(id)
  const step = await uploadStep(videoSeconds)
  return { opening, step, key: middle('key'), bubble: middle('bubble'), piece: middle('piece') }
}

await session.send('Network.enable')
// -1 leaves downloads unlimited; only what the page sends is slowed.
await session.send('Network.emulateNetworkConditions', {
  offline: false,
  latency: 0,
  downloadThroughput: -1,
  uploadThroughput: UPLOAD_BYTES_PER_SECOND,
})
/**
 * The two videos may differ in length, as the work is divided by the number of steps.
 */
const short = await measure(2, 4)
const long = await measure(200, 5)
report('ms for a streamed piece among 200 messages, against 2', 2, long.piece, short.piece)
report('ms for a step of an upload among 200 messages, against 2', 2, long.step, short.step)
report('ms for opening 200 messages, against 2', 5, long.opening, short.opening)
report('ms for Enter to the bubble among 2 messages, against a key', 3, short.bubble, short.key)
report('ms for Enter to the bubble among 200 messages, against a key', 3, long.bubble, long.key)

const ids: string[] = []
while (ids.length < 20) ids.push(await conversationOf(20))
const heaps: number[] = []
// The first reading follows a full round, so what is loaded or cached once is part of the
// baseline. Between heaps[0] and heaps[9] lie 180 more openings of the same 20 conversations.
while (heaps.length < 10) {
  for (const id of ids) await open(id)
  await session.send('HeapProfiler.collectGarbage')
  heaps.push((await metric('JSHeapUsedSize')) / 2 ** 20)
}
report('MB of heap after ten rounds of 20 conversations, against one', 1.1, heaps[9]!, heaps[0]!)
