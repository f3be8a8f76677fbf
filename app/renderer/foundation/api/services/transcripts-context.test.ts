/*
 * Tests the transcripts context against a scripted service: how a wait ends through a live event
 * or through repeated reading, and when a project's listing is read again. The context is built
 * directly with a short reading interval, on the transport of a domain made for the test.
 */
import { expect, test } from 'vitest'

import { createDomain } from '../domain.ts'
import { type Script, startScriptedService } from '../testing/scripted-service.ts'
import { createTranscriptsContext } from './transcripts-context.ts'

/**
 * Lies on the host that storage addresses fall back to, so the lookup recognises it as a stored
 * file when the build names no other host.
 */
const MEDIA_URL = 'https://storage.localhost:47600/b/media/u/m/talk.mp4'

async function transcriptsOver(script: Script) {
  const service = await startScriptedService(script)
  const { api } = createDomain({ config: service.config, cookieHeader: '' })
  // Reads every 5 ms in place of the usual 15 seconds, so that tests of repeated reading end
  // quickly.
  return { service, transcripts: createTranscriptsContext(api, 5) }
}

const eventOf = (mediaId: string, status: string) =>
  `event: media.transcript\ndata: ${JSON.stringify({ mediaId, status, version: 1 })}\n\n`

// The foreign media's FAILED event comes first and would reject the wait if ids were not compared.
// Plain reading stays at PENDING, so only the event can end it.
test('a live event of its own media ends the wait for a transcript', async () => {
  const { service, transcripts } = await transcriptsOver(({ path }) =>
    path === 'users/me/events'
      ? { body: eventOf('other', 'FAILED') + eventOf('m', 'COMPLETED') }
      : { body: { mediaId: 'm', status: 'PENDING' } },
  )
  await using _ = service
  expect(await transcripts.waitUntilTranscribed('m')).toMatchObject({ status: 'COMPLETED' })
})

test.each([
  [
    { status: 200, body: { mediaId: 'm', status: 'FAILED', failureReason: 'no speech' } },
    'Transcription of media m failed: no speech',
  ],
  [{ status: 404 }, 'API answered 404 http.404'],
])('a wait outlasts passing failures and ends with %o', async (ending, message) => {
  let reads = 0
  const { service, transcripts } = await transcriptsOver(({ path }) => {
    // The event stream never opens, which leaves the reading on the interval to settle the wait.
    if (path === 'users/me/events') return { status: 503 }
    reads += 1
    // Reads 1 and 2 fail with a retryable 503 and must be outlasted; the third brings the ending
    // of the row.
    return reads < 3 ? { status: 503 } : ending
  })
  await using _ = service
  await expect(transcripts.waitUntilTranscribed('m')).rejects.toThrow(message)
})

test('finds the transcript of a media by what is stored, and reads it anew once asked for', async () => {
  let status = 'NONE'
  const { service, transcripts } = await transcriptsOver(({ method }) => {
    if (method === 'POST') return { body: { mediaId: 'm', status: 'SUBMITTED', language: null } }
    const transcript = { mediaId: 'm', contentHash: 'h', playbackUrl: MEDIA_URL, status }
    return { body: { transcripts: [{ mediaId: 'other', status }, transcript] } }
  })
  await using _ = service
  const listings = () => service.requests.filter(({ method }) => method === 'GET').length

  // `h` matches by content hash, while the next call finds the same media by its playback address.
  // Both are served from one listing.
  expect(await transcripts.subtitlesOf('p', 'h')).toMatchObject({ transcript: { mediaId: 'm' } })
  expect(await transcripts.generate('p', MEDIA_URL)).toEqual({
    value: 'm',
    status: 'PROCESSING',
    language: null,
  })
  expect(listings()).toBe(1)
  status = 'COMPLETED'
  expect(await transcripts.transcriptOf('p', 'h')).toMatchObject({ status: 'COMPLETED' })
  // The request's mark was used up by the call before, so this one takes the kept listing and the
  // count stays at 2.
  await transcripts.transcriptOf('p', 'h')
  expect(listings()).toBe(2)
  await expect(transcripts.generate('p', 'unknown')).rejects.toThrow(
    'Project p has no media for unknown',
  )
})
