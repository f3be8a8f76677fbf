import { randomBytes } from 'node:crypto'

import {
  mediaLibraryPageSchema,
  mediaRecordSchema,
  signedMediaUrlsSchema,
  type UploadsAnswer,
  uploadsAnswerSchema,
} from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { startTestService, type TestClient } from '../testing/test-service.ts'

type Ticket = UploadsAnswer['files'][number]

async function register(client: TestClient, bytes: Buffer): Promise<Ticket> {
  const file = { fileName: 'notes.bin', contentType: 'application/octet-stream', probe: null }
  const files = [{ ...file, contentHash: 'hash', sizeBytes: bytes.length }]
  const answer = await client.ask(uploadsAnswerSchema, 'POST', 'media/uploads', { files })
  return answer.files[0]!
}

async function openSession({ upload }: Ticket): Promise<string> {
  const { url, method, headers } = upload!
  const opened = await fetch(url, { method, headers })
  return new URL(opened.headers.get('location')!, url).href
}

const put = (session: string, range: string, body = Buffer.alloc(0)) =>
  fetch(session, {
    method: 'PUT',
    headers: { 'content-range': `bytes ${range}` },
    body: new Uint8Array(body),
  })

const completionOf = ({ media }: Ticket): string => `media/${media.mediaId}/upload-completed`

test('an upload goes on from the bytes that a cut connection delivered', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const bytes = randomBytes(600_000)
  const ticket = await register(client, bytes)
  const session = await openSession(ticket)

  const cut = { method: 'PUT', path: '/kavrix-media/', cutAfterBytes: 200_000 }
  await service.control('interruptions', cut)
  await expect(put(session, '0-599999/600000', bytes)).rejects.toThrow('fetch failed')
  const held = await put(session, '*/600000')
  expect([held.status, held.headers.get('range')]).toEqual([308, 'bytes=0-199999'])

  expect((await put(session, '300000-599999/600000', bytes.subarray(300_000))).status).toBe(400)
  // Bytes that are already held may come again.
  expect((await put(session, '100000-599999/600000', bytes.subarray(100_000))).status).toBe(200)

  const media = await client.ask(mediaRecordSchema, 'POST', completionOf(ticket))
  expect(media).toMatchObject({ status: 'READY', contentKind: 'DOCUMENT' })
  const key = media.url!.replace(service.address, 'gs:/')
  const signed = await client.ask(signedMediaUrlsSchema, 'POST', 'media/resolve', { keys: [key] })
  const stored = await (await fetch(signed[key]!.url)).arrayBuffer()
  expect(bytes.equals(new Uint8Array(stored))).toBe(true)
  expect((await register(client, bytes)).alreadyUploaded).toBe(true)
})

test('an empty file needs its one closing request', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const ticket = await register(client, Buffer.alloc(0))
  expect(await client.outcome('POST', completionOf(ticket))).toBe('409 MediaNotUploadedException')
  expect((await put(await openSession(ticket), '*/0')).status).toBe(200)
  expect(await client.outcome('POST', completionOf(ticket))).toBe('200')
})

test('a file of another size than announced is refused', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const ticket = await register(client, randomBytes(20))
  await put(await openSession(ticket), '0-9/10', randomBytes(10))
  const refusal = await client.outcome('POST', completionOf(ticket))
  expect(refusal).toBe('422 MediaUploadMismatchException')
})

test('storage lets through only what was signed, and only its owner’s', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const list = 'media?contentKind=VIDEO&limit=1'
  const { media } = await client.ask(mediaLibraryPageSchema, 'GET', list)
  const { mediaId, url, posterUrl } = media[0]!

  const read = (address: string, range = 'bytes=0-') => fetch(address, { headers: { range } })
  const part = await read(posterUrl!, 'bytes=-10')
  const size = Number(part.headers.get('content-range')?.split('/')[1])
  expect(part.headers.get('content-range')).toBe(`bytes ${size - 10}-${size - 1}/${size}`)
  expect((await read(posterUrl!, `bytes=${size}-`)).status).toBe(416)
  expect((await read(url!)).status).toBe(403)
  expect((await read(posterUrl!.replace('poster.jpg', 'words.json'))).status).toBe(403)
  expect((await fetch(posterUrl!, { method: 'PUT', body: 'mine' })).status).toBe(403)

  const stranger = await service.signIn('stranger@kavrix.test')
  const keys = [url!.replace(service.address, 'gs:/'), 'gs://kavrix-media/../../record.json']
  const signed = await stranger.ask(signedMediaUrlsSchema, 'POST', 'media/resolve', { keys })
  expect(signed).toEqual({})
  expect(await stranger.outcome('GET', `media/${mediaId}`)).toBe('404 MediaNotFoundException')
})
