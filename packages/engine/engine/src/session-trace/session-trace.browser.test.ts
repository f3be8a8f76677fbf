/*
 * Sends session-trace messages through a test page and checks three things: what reaches the test
 * service, which notices come back, and what stays in the browser's file storage. Every test
 * starts with its own service, folder and open page. Tests that end a page and open another keep
 * the service and folder, so the new page finds the queue that the old one left. Time is moved on
 * by hand with page.advance, which makes waits and expiries exact.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import type { SessionTraceMessage } from './messages.ts'
import { randomFrom } from './testing/random.ts'
import { createTraceService, openTracePage, URL_LIFE_MS } from './testing/trace-page.ts'
import type { TracePage, TraceService } from './testing/trace-page.ts'

const ID = '0190c5a2-0000-7000-8000-000000000001'

let service: TraceService
let folder: string
let page: TracePage

/**
 * The closing is registered for every page, even one that a test closes itself, so close has to
 * bear a second call.
 */
const open = (): TracePage => {
  const opened = openTracePage(service, folder)
  onTestFinished(opened.close)
  return opened
}

beforeEach(async () => {
  service = createTraceService()
  // A fresh name keeps the stored sessions of one test out of the next.
  folder = crypto.randomUUID()
  page = open()
})

/**
 * Sends the context as well, because nothing is uploaded before it is known.
 */
const start = async (budget = 1_000_000, sessionId = ID): Promise<void> => {
  const record = { surface: 'editor', release: '1.0' }
  await page.send({ type: 'start', sessionId, userId: 'ada', record, budget })
  await page.send({ type: 'context', sessionId, context: { os: 'Linux' } })
}

/**
 * Fills the chunk with its own number, which uploadedPieces compares with the number in the
 * record's head. This needs at least one byte and a number below 256.
 */
const chunk = (seq: number, length = 10, marker = false): SessionTraceMessage => {
  return { type: 'chunk', sessionId: ID, seq, chunk: new Uint8Array(length).fill(seq), marker }
}

const sendChunks = async (from: number, to: number): Promise<void> => {
  for (let seq = from; seq < to; seq += 1) await page.send(chunk(seq))
}

const unzip = async (bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> => {
  const content = new Blob([bytes]).stream().pipeThrough(new DecompressionStream('gzip'))
  return new Uint8Array(await new Response(content).arrayBuffer())
}

/** The numbers of the chunks in each uploaded piece. */
const uploadedPieces = async (): Promise<Record<string, number[]>> => {
  // Keyed by piece number without the session, so it suits tests in which one session uploads
  // pieces.
  const pieces: Record<string, number[]> = {}
  for (const [name, bytes] of service.stored) {
    const piece = name.split('/')[1]!
    // Names of 64 characters are hashes of project versions, not piece numbers.
    if (piece.length === 64) continue
    const batch = new DataView((await unzip(bytes)).buffer)
    pieces[piece] = []
    // Walks the layout of encodeChunkBatch: a chunk of 10 bytes moves the position by 18, its head
    // of 8 included.
    for (let at = 0; at < batch.byteLength; at += 8 + batch.getUint32(at + 4, true)) {
      const seq = batch.getUint32(at, true)
      expect(batch.getUint8(at + 8)).toBe(seq)
      pieces[piece].push(seq)
    }
  }
  return pieces
}

const sessionFolder = async (): Promise<FileSystemDirectoryHandle> => {
  const root = await navigator.storage.getDirectory()
  return (await root.getDirectoryHandle(folder)).getDirectoryHandle('engine-sessions')
}
const storedSessions = async (): Promise<string[]> =>
  Array.fromAsync((await sessionFolder()).keys())

/**
 * Creates the folder and the file if they are absent, which lets a test plant a session that no
 * page ever started.
 */
const queueOf = async (sessionId: string): Promise<FileSystemFileHandle> => {
  const session = await (await sessionFolder()).getDirectoryHandle(sessionId, { create: true })
  return session.getFileHandle('queue.bin', { create: true })
}

const append = async (queue: FileSystemFileHandle, bytes: number[]): Promise<void> => {
  const file = await queue.createWritable({ keepExistingData: true })
  // A writable starts at position 0 even when it keeps the existing data, so without this step the
  // old content would be overwritten.
  await file.seek((await queue.getFile()).size)
  await file.write(new Uint8Array(bytes))
  await file.close()
}

/** Ends the page without a word, and waits until its files are free. */
const kill = async (): Promise<void> => {
  page.close()
  for (const sessionId of await storedSessions()) {
    const queue = await queueOf(sessionId)
    // Appending no bytes leaves the content as it is, but fails as long as the file is still held.
    // Opening the next page before that could make it miss the session.
    const isFree = () =>
      append(queue, []).then(
        () => true,
        () => false,
      )
    await vi.waitUntil(isFree, 10_000)
  }
}

/**
 * Reads the current `page`, so after a reopening the notices of the earlier page are gone from the
 * result.
 */
const noticesOf = (type: string) => page.notices.filter((notice) => notice.type === type)

test('sealed chunks go up piece by piece, with the record told once', async () => {
  await start()
  await sendChunks(0, 3)
  expect(await uploadedPieces()).toEqual({})
  await page.send({ type: 'seal', sessionId: ID })
  // Nothing came in since the first seal, so this one must not make an empty piece: chunk 3 still
  // lands in piece 1.
  await page.send({ type: 'seal', sessionId: ID })
  await sendChunks(3, 4)
  await page.send({ type: 'end', sessionId: ID, firstUnclaimedSeq: 0 })
  expect(await uploadedPieces()).toEqual({ 0: [0, 1, 2], 1: [3] })
  expect(await storedSessions()).toEqual([])
  const record = { surface: 'editor', release: '1.0' }
  expect(service.records[0]).toEqual({ ...record, context: { os: 'Linux' } })
  expect(service.records.slice(1).every((next) => !('context' in next))).toBe(true)
})

test('a live session always has addresses for its next two pieces', async () => {
  await start()
  const [next] = noticesOf('next')
  const addressOf = (n: number) => ({
    n,
    upload: { n, url: `https://storage/${ID}/${n}`, headers: { 'x-signed': `${n}` } },
    expiresAt: URL_LIFE_MS,
  })
  expect(next).toEqual({ type: 'next', sessionId: ID, pieces: [addressOf(0), addressOf(1)] })
  // Stops 1 ms short of one minute before the addresses expire. The next millisecond reaches that
  // minute, and both addresses are signed anew.
  await page.advance(URL_LIFE_MS - 60_001)
  expect(service.log).toEqual(['sign 0 1'])
  await page.advance(1)
  expect(service.log).toEqual(['sign 0 1', 'sign 0 1'])
})

test('full groups are announced compressed, so that a leaving page can send them', async () => {
  await start()
  // Two records of 30,008 bytes fit into a group of 65,536 and a third does not, so the chunks
  // pair up. The chunk of 70,000 bytes exceeds the limit alone and gets its own group, and chunk 5
  // stays in an open group that is not announced.
  for (let seq = 0; seq < 4; seq += 1) await page.send(chunk(seq, 30_000))
  await page.send(chunk(4, 70_000))
  await page.send(chunk(5))
  const ready = page.notices.flatMap((notice) => (notice.type === 'ready' ? [notice] : []))
  expect(ready.map(({ n, firstSeq, lastSeq }) => [n, firstSeq, lastSeq])).toEqual([
    [0, 0, 1],
    [1, 2, 3],
    [2, 4, 4],
  ])
  expect((await unzip(ready[0]!.gzip)).length).toBe(2 * 30_008)
})

test('a piece that the page sends itself waits for its word', async () => {
  await start()
  await sendChunks(0, 10)
  // The page claims chunks 0 to 6 as piece 0. The worker holds back even its own piece, 7 to 9,
  // until it hears how that upload ended.
  await page.send({ type: 'end', sessionId: ID, firstUnclaimedSeq: 7 })
  expect(await uploadedPieces()).toEqual({})
  await page.send({ type: 'claimed', sessionId: ID, n: 0, stored: true })
  expect(await uploadedPieces()).toEqual({ 1: [7, 8, 9] })

  const other = ID.replace(/1$/, '2')
  await start(1_000_000, other)
  await page.send({ ...chunk(0), sessionId: other } as SessionTraceMessage)
  await page.send({ type: 'flush', sessionId: other, firstUnclaimedSeq: 1 })
  // The page's upload failed, so the worker has to send piece 0 itself from its queue.
  await page.send({ type: 'claimed', sessionId: other, n: 0, stored: false })
  expect(service.stored.has(`${other}/0`)).toBe(true)
})

test('projects go up once, ahead of their piece, and changes only into the trace', async () => {
  await start()
  const project = (value: object, switched: boolean) =>
    page.send({ type: 'project', sessionId: ID, json: JSON.stringify(value), switched })
  await project({ title: 'a' }, true)
  await project({ title: 'a' }, true)
  await project({ title: 'b' }, false)
  await project({ title: 'a' }, true)
  // Four projects give three notices, as the repeated second one gives none. Going back to the
  // first version names the same hash and uploads nothing again.
  const [first, patch, again] = page.notices.filter(({ type }) => /version|patch/.test(type))
  expect(patch).toMatchObject({
    type: 'patch',
    from: (first as { hash: string }).hash,
    patch: '[{"op":"replace","path":"/title","value":"b"}]',
  })
  expect(again).toEqual(first)
  expect(service.stored.size).toBe(1)
  const [[name, snapshot]] = [...service.stored] as [[string, Uint8Array<ArrayBuffer>]]
  expect(name).toBe(`${ID}/${(first as { hash: string }).hash}`)
  expect(new TextDecoder().decode(await unzip(snapshot))).toBe('{"title":"a"}')
  // The project was stored before any chunk existed; the chunk only now gives the session a piece.
  await sendChunks(0, 1)
  await page.send({ type: 'end', sessionId: ID, firstUnclaimedSeq: 0 })
  expect(await uploadedPieces()).toEqual({ 0: [0] })
  expect(await storedSessions()).toEqual([])
})

test('a queue over its budget says so once and takes one more marker', async () => {
  // Without credentials nothing can be uploaded, so the queue is not emptied while it fills.
  page.signIn(undefined)
  await start(1_000)
  await page.send(chunk(0, 900))
  await page.send(chunk(1, 200))
  // Would fit beside the 900 bytes, but once chunk 1 was refused the queue takes only a marker,
  // even one of 500 bytes.
  await page.send(chunk(2, 10))
  await page.send({ type: 'project', sessionId: ID, json: '{}', switched: true })
  await page.send(chunk(3, 500, true))
  expect(noticesOf('full')).toEqual([{ type: 'full', sessionId: ID, budget: 1_000 }])
  page.signIn('ada')
  await page.send({ type: 'end', sessionId: ID, firstUnclaimedSeq: 0 })
  // Leaves time for the worker to ask for credentials again after it had none.
  await page.advance(300_000)
  expect(await uploadedPieces()).toEqual({ 0: [0, 3] })
})

test('a later page uploads what an earlier one left, in the pieces it had noted', async () => {
  page.signIn(undefined)
  await start()
  await sendChunks(0, 2)
  await page.send({ type: 'seal', sessionId: ID })
  await sendChunks(2, 6)
  await kill()
  // Neither these bytes nor the planted session may show up later: the pieces below hold chunks 0
  // to 5 only, and the session 'outdated' is gone after the resume.
  await append(await queueOf(ID), [50, 0, 0, 0, 1, 6, 0, 0])
  await append(await queueOf('outdated'), [1, 0, 0, 0, 16, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0])

  page = open()
  // The session was started for another user, so this page must neither upload nor delete it.
  page.signIn('grace')
  await page.send({ type: 'resume', ends: { [ID]: [2, 4] } })
  expect(await uploadedPieces()).toEqual({})
  expect(await storedSessions()).toEqual([ID])
  await kill()

  page = open()
  // Passes no ends, yet the pieces still break at 2 and 4: the end at 4 was told only to the page
  // before, which must have kept it.
  await page.send({ type: 'resume', ends: {} })
  expect(await uploadedPieces()).toEqual({ 0: [0, 1], 1: [2, 3], 2: [4, 5] })
  expect(await storedSessions()).toEqual([])
})

/** What the page does and notes while a session runs, until it dies in the middle of it. */
const runUntilKilled = async (random: (limit: number) => number): Promise<number> => {
  const ends: number[] = []
  let seq = 0
  let firstOpen = 0
  let pieces = 0
  // Notes the number after the piece's last chunk, as the resume message expects. An end without
  // new chunks is no piece and must not raise the count.
  const end = (at: number) => {
    if (at === firstOpen) return
    ends.push(at)
    firstOpen = at
    pieces += 1
  }
  await start()
  for (let step = 0; step < 25; step += 1) {
    const operation = random(6)
    if (operation < 3) {
      await page.send(chunk(seq, 1 + random(40_000)))
      seq += 1
    } else if (operation === 3) {
      end(seq)
      await page.send({ type: 'seal', sessionId: ID })
    } else if (operation === 4) {
      // Picks a point from the first open chunk up to the end. With chunks 3 and 4 open it is 3, 4
      // or 5: 3 claims nothing, 4 claims chunk 3 and leaves chunk 4 as the next piece, 5 claims
      // both.
      const claimed = firstOpen + random(seq - firstOpen + 1)
      const isClaimed = claimed > firstOpen
      // Taken before `end` raises the count, because the claimed piece has the number that is next
      // now.
      const n = pieces
      if (isClaimed) end(claimed)
      end(seq)
      const firstUnclaimedSeq = isClaimed ? claimed : 0
      await page.send({ type: 'flush', sessionId: ID, firstUnclaimedSeq })
      // Nothing here really uploads a claimed piece, so only `stored: false` keeps its chunks from
      // being lost.
      if (isClaimed) await page.send({ type: 'claimed', sessionId: ID, n, stored: false })
    } else {
      // The answer waits in the service for a later request, so it may also hit the page that
      // resumes.
      service.failures[random(2) ? 'put' : 'urls'].push([0, 401, 500, 503][random(4)]!)
      await page.advance(random(3) * 1_000)
    }
  }
  await kill()
  page = open()
  await page.send({ type: 'resume', ends: { [ID]: ends } })
  // Long enough for the growing waits after the remaining failures to run out.
  await page.advance(3_000_000)
  return seq
}

test('whenever a page dies, every chunk that it handed over arrives once', async () => {
  for (let seed = 1; seed <= 8; seed += 1) {
    // All rounds use the same session id, so pieces of the last round would mix with the new ones.
    service.stored.clear()
    const count = await runUntilKilled(randomFrom(seed))
    const pieces = Object.values(await uploadedPieces())
    // Integer keys come in ascending order, so the flat list follows the piece numbers. A chunk
    // that is lost, doubled or in the wrong piece breaks the equality.
    expect(pieces.flat(), `seed ${seed}`).toEqual(Array.from({ length: count }, (_, seq) => seq))
    page.close()
    page = open()
  }
})

test('failures wait ever longer, and a refused address is renewed at once', async () => {
  await start()
  await sendChunks(0, 1)
  service.failures.put.push(403, 500, 0)
  // Drops the signing done at the start, so that the log begins with the seal.
  service.log.length = 0
  await page.send({ type: 'seal', sessionId: ID })
  // The 403 leads to a new address and a second try without any wait. The 500 then waits 2,000 ms,
  // and the failure after it 4,000 ms.
  expect(service.log).toEqual(['put 403', 'sign 0 2', 'put 500'])
  await page.advance(1_999)
  expect(service.log.length).toBe(3)
  await page.advance(1)
  expect(service.log.slice(3)).toEqual(['sign 0', 'put 0'])
  await page.advance(3_999)
  expect(service.stored.size).toBe(0)
  await page.advance(1)
  expect(await uploadedPieces()).toEqual({ 0: [0] })
})

test('an endpoint that refuses the session ends it; an old token is renewed', async () => {
  // The 401 answers the first request for addresses. One second later the worker asks for
  // credentials with `refresh` set, and the 404 to its second request drops the session and its
  // folder.
  service.failures.urls.push(401, 404)
  await start()
  expect(page.refreshes).toEqual([false])
  await page.advance(1_000)
  expect(page.refreshes).toEqual([false, true])
  expect(noticesOf('note')).toEqual([
    {
      type: 'note',
      message: `session ${ID}: upload-urls answered 404; its queue is dropped`,
    },
  ])
  expect(await storedSessions()).toEqual([])
})
