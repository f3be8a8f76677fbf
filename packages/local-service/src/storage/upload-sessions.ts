import { randomUUID } from 'node:crypto'
import { mkdir, open, rename, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { type Answer, json, Refusal } from '../server/answer.ts'
import type { ServiceRequest } from '../server/request.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type ByteRange, uploadRangeOf } from './byte-range.ts'
import type { ObjectStore } from './object-store.ts'

type UploadSession = { id: string; path: string; contentType: string; isComplete: boolean }

export type UploadSessions = {
  start: (path: string, contentType: string) => Promise<string>
  /** Ends every unfinished session, as a week's rest would. */
  expireAll: () => Promise<void>
  /** One PUT of a session: a chunk, or the question how many bytes are held. */
  receive: (id: string, request: ServiceRequest) => Promise<Answer>
}

/** Sessions keep every byte that arrived, also of a request that broke off. */
export async function openUploadSessions(
  folder: string,
  store: RecordStore,
  objects: ObjectStore,
): Promise<UploadSessions> {
  await mkdir(folder, { recursive: true })
  const sessions = store.table<UploadSession>('uploadSessions')
  const turns = new Map<string, { request: ServiceRequest; isOver: Promise<unknown> }>()

  const fileOf = ({ id }: UploadSession): string => join(folder, id)

  const answerChunk = async (session: UploadSession, request: ServiceRequest): Promise<Answer> => {
    const range = uploadRangeOf(request.headers['content-range'])
    if (!range) throw new Refusal(400, 'InvalidContentRange')
    if (session.isComplete) return json({ size: range.total })
    if (range.bytes) await append(fileOf(session), range.bytes, request)
    const held = await heldBytes(fileOf(session))
    if (held < range.total) {
      return { status: 308, headers: held > 0 ? { range: `bytes=0-${held - 1}` } : {} }
    }
    await objects.create(session.path, session.contentType, (file) => rename(fileOf(session), file))
    sessions.change(session.id, { isComplete: true })
    return json({ size: held })
  }

  return {
    start: async (path, contentType) => {
      const id = randomUUID()
      const session = sessions.put(id, { id, path, contentType, isComplete: false })
      await writeFile(fileOf(session), '')
      return id
    },
    expireAll: async () => {
      const unfinished = sessions.all().filter(({ isComplete }) => !isComplete)
      for (const { id } of unfinished) sessions.remove(id)
      await Promise.all(unfinished.map((session) => rm(fileOf(session), { force: true })))
    },
    receive: async (id, request) => {
      // A request that broke off may still be draining: it ends before the next one looks.
      const earlier = turns.get(id)
      earlier?.request.body.destroy()
      const isOver = (earlier?.isOver ?? Promise.resolve())
        .catch(() => undefined)
        .then(() => {
          const session = sessions.get(id)
          if (!session) throw new Refusal(404, 'NoSuchUpload')
          return answerChunk(session, request)
        })
      const turn = { request, isOver }
      turns.set(id, turn)
      try {
        return await isOver
      } finally {
        if (turns.get(id) === turn) turns.delete(id)
      }
    },
  }
}

/** Writes what is new of a chunk; bytes already held are passed over. */
async function append(file: string, range: ByteRange, { body }: ServiceRequest): Promise<void> {
  const held = await heldBytes(file)
  if (range.first > held) throw new Refusal(400, 'OutOfOrder')
  let position = range.first
  const handle = await open(file, 'a')
  try {
    for await (const piece of body as AsyncIterable<Buffer>) {
      const end = Math.min(position + piece.length, range.last + 1)
      const from = Math.max(position, held)
      if (from < end) await handle.write(piece.subarray(from - position, end - position))
      position += piece.length
    }
  } finally {
    await handle.close()
  }
}

const heldBytes = async (file: string): Promise<number> =>
  (await stat(file).catch(() => undefined))?.size ?? 0
