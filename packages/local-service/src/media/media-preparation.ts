import { toneMappingOf } from '@kavrix/desktop-media'

import type { Jobs } from '../jobs.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import {
  type ContentKind,
  describeWaveform,
  isDocument,
  type StoredMedia,
  type Transcoding,
} from './media-record.ts'
import type { MediaShelf } from './media-shelf.ts'
import { type MediaFacts, type MediaTools, UNTRUSTED_INPUT } from './media-tools.ts'

export type MediaPreparation = {
  /** Finds out what arrived, draws its poster and makes it playable. */
  prepare: (media: StoredMedia) => Promise<StoredMedia>
  /** Tries once more what could not be read; a video is made playable in the background. */
  retry: (media: StoredMedia) => Promise<StoredMedia>
}

type Collaborators = { shelf: MediaShelf; storage: Storage; tools: MediaTools; jobs: Jobs }

const POSTER_WIDTH = 640

/** Phones film in HDR, which no player of the page shows as it is. */
const coloursOf = (facts: MediaFacts | undefined) => toneMappingOf(facts?.hdrColours, 'ffmpeg')

const outcomeOf = (isPlayable: boolean, attempt: number): Transcoding =>
  isPlayable
    ? { status: 'COMPLETED', reason: null, attempt }
    : { status: 'FAILED', reason: 'UNDECODABLE', attempt }

const isPlayableAs = (kind: ContentKind, facts: MediaFacts): boolean => {
  if (kind === 'AUDIO') return facts.isPlayableSound
  return kind !== 'VIDEO' || facts.isPlayable
}

export function createMediaPreparation({
  shelf,
  storage,
  tools,
  jobs,
}: Collaborators): MediaPreparation {
  const pathBeside = ({ userId, mediaId }: StoredMedia, name: string): string =>
    `${MEDIA_BUCKET}/transcoded/${userId}/${mediaId}/${name}`

  const drawPoster = async (media: StoredMedia, facts: MediaFacts): Promise<string | null> => {
    const path = pathBeside(media, 'poster.jpg')
    const at = media.contentKind === 'VIDEO' ? Math.min(1, (facts.durationMs ?? 0) / 3_000) : 0
    const input = [
      '-ss',
      String(at),
      ...UNTRUSTED_INPUT,
      '-i',
      await storage.readyFile(media.source),
    ]
    const filters = [`scale='min(${POSTER_WIDTH},iw)':-2`, ...(await coloursOf(facts))]
    const picture = ['-frames:v', '1', '-vf', filters.join()]
    const output = ['-c:v', 'mjpeg', '-f', 'image2', '-update', '1']
    const drawing = storage.create(path, 'image/jpeg', (file) =>
      tools.convert([...input, ...picture, ...output, file]),
    )
    return drawing.then(
      () => path,
      () => null,
    )
  }

  const convert = async (media: StoredMedia): Promise<void> => {
    const attempt = media.transcoding?.attempt ?? 1
    const isSound = media.contentKind === 'AUDIO'
    const path = pathBeside(media, isSound ? 'playback.m4a' : 'playback.mp4')
    try {
      const file = await storage.readyFile(media.source)
      const input = [...UNTRUSTED_INPUT, '-i', file]
      const filters = ['-vf', ['null', ...(await coloursOf(await tools.probe(file)))].join()]
      const video = isSound
        ? ['-vn']
        : [...filters, '-c:v', 'libx264', '-preset', 'veryfast', '-pix_fmt', 'yuv420p']
      const sound = ['-c:a', 'aac', '-movflags', '+faststart', '-f', 'mp4']
      await storage.create(path, isSound ? 'audio/mp4' : 'video/mp4', (file) =>
        tools.convert([...input, ...video, ...sound, file]),
      )
      shelf.change(media.mediaId, { playback: path, transcoding: outcomeOf(true, attempt) })
    } catch (error) {
      if (jobs.signal.aborted) throw error
      shelf.change(media.mediaId, { transcoding: outcomeOf(false, attempt) })
    }
  }

  const transcode = (media: StoredMedia): StoredMedia => {
    const attempt = (media.transcoding?.attempt ?? 0) + 1
    const queued = shelf.change(media.mediaId, {
      transcoding: { status: 'QUEUED', reason: null, attempt },
    })
    jobs.run('Transcoding', () => convert(queued))
    return queued
  }

  for (const media of shelf.all()) {
    if (media.transcoding?.status === 'QUEUED') jobs.run('Transcoding', () => convert(media))
  }

  const prepare = async (media: StoredMedia): Promise<StoredMedia> => {
    const facts = isDocument(media)
      ? undefined
      : await tools.probe(await storage.readyFile(media.source))
    // A probe that the service's own end cut short says nothing of the file.
    jobs.signal.throwIfAborted()
    const isVideo = media.contentKind === 'VIDEO'
    const isPlayable = facts !== undefined && isPlayableAs(media.contentKind, facts)
    const isToConvert = !isPlayable && (isVideo || facts !== undefined)
    const hasPicture = facts !== undefined && facts.width !== null
    const prepared = shelf.change(media.mediaId, {
      status: 'READY',
      ...(facts && knownFactsOf(facts)),
      poster: hasPicture ? await drawPoster(media, facts) : null,
      ...(isVideo && facts?.hasAudio && { waveform: describeWaveform(media, storage) }),
      playback: isPlayable ? media.source : null,
      transcoding: isToConvert || isDocument(media) ? null : outcomeOf(isPlayable, 1),
    })
    return isToConvert ? transcode(prepared) : prepared
  }

  return {
    prepare,
    retry: async (media) => (media.contentKind === 'VIDEO' ? transcode(media) : prepare(media)),
  }
}

const knownFactsOf = ({ durationMs, width, height, fps, hasAudio }: MediaFacts) => ({
  durationMs,
  width,
  height,
  fps,
  hasAudio,
})
