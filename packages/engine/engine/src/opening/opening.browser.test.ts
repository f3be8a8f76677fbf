/*
 * Runs the media opener in a browser against fixture files, with a stub in place of the Lottie
 * loader. The opening tests hand it references and a resolver from id to address, then compare the
 * media, errors and missing media that come back, or the rejection after an abort. The last two
 * tests leave the opener aside and check the platform report and the wording of the error for
 * missing media.
 */
import { type MediaReference, TICKS_PER_SECOND } from '@kavrix/editor-document'
import { afterEach, expect, test, vi } from 'vitest'

import { media } from '../testing/browser-media.ts'
import { audioSourceOf, checkEngineSupport, createMediaOpener, MissingMediaError } from './index.ts'
import type { MediaResolution } from './index.ts'

const loadLottieAsset = vi.fn(async () => ({
  kind: 'lottie' as const,
  data: {},
  width: 100,
  height: 50,
  durationSeconds: 2,
}))
const { openProjectMedia } = createMediaOpener({ loadLottieAsset })

// Puts the real isConfigSupported back, or the decoder spies would reach into later tests.
afterEach(() => {
  vi.restoreAllMocks()
})

const referenceTo = (kind: MediaReference['kind'], id: string): MediaReference => ({
  id,
  kind,
  source: { type: 'url', url: 'https://example.org/' },
})

/**
 * The random part gives each call a version of its own, even for the same address.
 */
const at = (url: string): MediaResolution => ({ url, version: `${url}#${crypto.randomUUID()}` })

test('every medium is opened on its own, and each failure says what it is', async () => {
  // The first five open. The other four each fail for a reason of their own, the last because the
  // resolver itself has no address for it.
  const places: Record<string, MediaResolution> = {
    video: at(await media.videoFixture()),
    song: at(await media.soundFixture()),
    picture: at(await media.pictureFixture()),
    moving: at(await media.pictureFixture('.gif')),
    drawing: at('/drawing.json'),
    'odd container': at(await media.videoFixture({ extension: '.mkv' })),
    'half a picture': at(await media.truncatedFixture(await media.pictureFixture(), 40)),
    'gone file': at('/no-such-file'),
    unknown: { missing: 'Nobody has it', code: 'unresolved-media' },
  }
  const references = [
    referenceTo('video', 'video'),
    referenceTo('audio', 'song'),
    referenceTo('image', 'picture'),
    referenceTo('gif', 'moving'),
    referenceTo('lottie', 'drawing'),
    referenceTo('video', 'odd container'),
    referenceTo('image', 'half a picture'),
    referenceTo('image', 'gone file'),
    referenceTo('video', 'unknown'),
  ]
  const opened = await openProjectMedia(references, ({ id }) => places[id]!)
  expect([...opened.media.keys()].toSorted()).toEqual([
    'drawing',
    'moving',
    'picture',
    'song',
    'video',
  ])
  // The stub's 2 seconds at 705,600,000 ticks each make 1,411,200,000.
  expect(opened.media.get('drawing')).toMatchObject({ durationTicks: 2 * 705_600_000 })
  const codes = Object.fromEntries(opened.errors.map(({ assetId, code }) => [assetId, code]))
  expect(codes).toEqual({
    'odd container': 'media-unsupported',
    'half a picture': 'unreadable-media',
    'gone file': 'unreadable-media',
    unknown: 'unresolved-media',
  })
  expect(opened.missingMedia.get('unknown')).toBe('unresolved-media: Nobody has it')
  // All four failures count as missing, not only the one without an address.
  expect(opened.missingMedia.size).toBe(4)
})

const asDataUrl = async (url: string): Promise<MediaResolution> => {
  const bytes = new Uint8Array(await (await fetch(url)).arrayBuffer())
  return { url: `data:application/octet-stream;base64,${bytes.toBase64()}` }
}

test('sound and video open out of the address itself', async () => {
  const places: Record<string, MediaResolution> = {
    audio: await asDataUrl(await media.soundFixture({ seconds: 2 })),
    video: await asDataUrl(await media.videoFixture()),
  }
  const references = (['audio', 'video'] as const).map((kind) => referenceTo(kind, kind))
  const opened = await openProjectMedia(references, ({ id }) => places[id]!)
  expect(opened.errors).toEqual([])
  const sound = audioSourceOf(opened.media.get('audio')!)!
  // One decimal place lets the length be off by less than 0.05 seconds.
  expect(sound.durationTicks / TICKS_PER_SECOND).toBeCloseTo(2, 1)
  expect((await sound.readSamples(0, 4)).chunks).toHaveLength(4)
})

test('a video whose sound cannot be decoded opens, one whose picture cannot does not', async () => {
  const place = at(await media.videoFixture())
  // Only the audio decoder refuses, so the video is kept and the refusal becomes an error without
  // counting as missing.
  vi.spyOn(AudioDecoder, 'isConfigSupported').mockResolvedValue({ supported: false, config: null! })
  const mute = await openProjectMedia([referenceTo('video', 'clip')], () => place)
  expect([mute.media.size, mute.missingMedia.size]).toEqual([1, 0])
  expect(mute.errors).toEqual([
    {
      assetId: 'clip',
      code: 'codec-unsupported',
      codec: 'mp4a.40.2',
      message: 'This browser cannot decode the audio of clip (mp4a.40.2): not supported',
    },
  ])
  // The audio spy is still in force, but it is the picture that decides: a support query that
  // rejects keeps the whole clip out.
  vi.spyOn(VideoDecoder, 'isConfigSupported').mockRejectedValue(new Error('no idea'))
  const blind = await openProjectMedia([referenceTo('video', 'clip')], () => place)
  expect([blind.media.size, blind.missingMedia.size]).toEqual([0, 1])
})

test('only an aborted signal ends the whole', async () => {
  const controller = new AbortController()
  const opening = openProjectMedia(
    [referenceTo('video', 'clip')],
    () => {
      // Aborts while the address is still being resolved; the opening must then reject with the
      // signal's own reason.
      controller.abort(new Error('closed'))
      return at('/never')
    },
    { signal: controller.signal },
  )
  await expect(opening).rejects.toThrow('closed')
})

test('what the platform lacks is named', () => {
  expect(checkEngineSupport()).toEqual([])
  const { AudioWorkletNode, OffscreenCanvas } = globalThis
  Reflect.deleteProperty(globalThis, 'AudioWorkletNode')
  Reflect.deleteProperty(globalThis, 'OffscreenCanvas')
  const codes = checkEngineSupport().map(({ code }) => code)
  // Put back before the expectation, so that a failing one does not leave the browser without
  // them.
  Object.assign(globalThis, { AudioWorkletNode, OffscreenCanvas })
  // The canvas comes first although it was deleted last: the order is that of the checks.
  expect(codes).toEqual(['no-offscreen-canvas', 'no-audio-worklet'])
})

test('missing media are told once each, with everything that uses them', () => {
  const use = (assetId: string, reason: string, itemId: string) => ({
    assetId,
    reason,
    itemId,
    use: 'video',
  })
  // Asset a has two uses with different reasons, and the first is passed again below. The message
  // keeps the first reason, gone, and names item 1 once.
  const uses = [use('a', 'gone', '1'), use('b', 'odd', '2'), use('a', 'other', '3')]
  expect(new MissingMediaError([...uses, uses[0]!]).message).toBe(
    'Media could not be opened: a (gone; used by 1 video, 3 video); b (odd; used by 2 video)',
  )
})
