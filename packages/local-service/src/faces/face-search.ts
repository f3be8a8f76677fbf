import { readFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'

import {
  DETECTION_WIDTH,
  type FaceDetector,
  type FoundFace,
  createFaceDetector,
  type Pixels,
} from '@kavrix/face-detector/node'
import type { FaceDetections } from '@kavrix/service-records'

import { type MediaTools, UNTRUSTED_INPUT } from '../media/media-tools.ts'
import { inWorkFolder } from '../media/work-folder.ts'
import { type Light, lightOf } from './light.ts'
import { tracksOf } from './tracks.ts'

type Video = { file: string; width: number; height: number; seconds: number }

/** Who is seen when in a whole video, and how bright it is. */
export type SeenVideo = { found: FaceDetections; lights: (Light & { time: number })[] }

/** It tells now and then how much of the video has been seen, from 0 to 1. */
export type FaceSearch = (video: Video, onSeen: (share: number) => void) => Promise<SeenVideo>

const FACE_RATE = 4
/** Frames wait on disk and in memory, so a video is taken piece by piece. */
const PIECE_SECONDS = 15
/** Reading takes far longer than looking, and one piece keeps few processors busy. */
const PIECES_AHEAD = 2
/** In a longer video most frames are taken to show the faces of the one before. */
const MOST_LOOKS = 1_200
const SHORTEST_SHOT_SECONDS = 0.5

type Look = { time: number; faces: FoundFace[]; light: Light }
type Piece = { cuts: number[]; frames: { time: number; pixels: () => Pixels }[] }

export function createFaceSearch(tools: MediaTools, signal: AbortSignal): FaceSearch {
  let opening: Promise<FaceDetector<Pixels>> | undefined
  const detector = (): Promise<FaceDetector<Pixels>> => {
    signal.throwIfAborted()
    opening ??= createFaceDetector()
    return opening.catch((error: unknown) => {
      opening = undefined
      throw error
    })
  }
  signal.addEventListener(
    'abort',
    () =>
      void opening?.then(
        ({ close }) => close(),
        () => undefined,
      ),
  )

  const readPiece = ({ file, ...size }: Video, start: number, seconds: number): Promise<Piece> =>
    inWorkFolder(async (folder) => {
      const scale = DETECTION_WIDTH / Math.max(size.width, size.height)
      const [width, height] = [Math.ceil(size.width * scale), Math.ceil(size.height * scale)]
      const filters = `scale=${width}:${height},scdet=t=8,metadata=print:key=lavfi.scd.time:file=cuts,fps=${FACE_RATE}:round=up:start_time=0`
      const input = [
        '-ss',
        String(start),
        '-t',
        String(seconds),
        ...UNTRUSTED_INPUT,
        '-i',
        resolve(file),
      ]
      await tools.convert(
        [...input, '-vf', filters, '-pix_fmt', 'rgba', '-f', 'rawvideo', 'frames'],
        folder,
      )
      const bytes = await readFile(join(folder, 'frames'))
      const frameBytes = width * height * 4
      const cuts = (await readFile(join(folder, 'cuts'), 'utf8')).matchAll(/scd\.time=([\d.]+)/g)
      return {
        cuts: [...cuts].map(([, time]) => start + Number(time)),
        frames: Array.from({ length: Math.floor(bytes.length / frameBytes) }, (_, index) => ({
          time: start + index / FACE_RATE,
          // A copy: a view would carry all frames to the detector's thread.
          pixels: () => ({
            width,
            height,
            data: new Uint8Array(bytes.subarray(index * frameBytes, (index + 1) * frameBytes)),
          }),
        })),
      }
    })

  async function* piecesOf(video: Video): AsyncGenerator<Piece> {
    const { seconds } = video
    const coming: Promise<Piece>[] = []
    for (let start = 0; start < seconds || coming.length > 0; start += PIECE_SECONDS) {
      if (start < seconds) {
        // Pieces overlap, or a cut between two of them would go unseen.
        const length = Math.min(PIECE_SECONDS, seconds - start) + 1 / FACE_RATE
        const piece = readPiece(video, start, length)
        // It may fail before anybody waits for it.
        piece.catch(() => {})
        coming.push(piece)
      }
      if (coming.length > PIECES_AHEAD || start >= seconds) yield await coming.shift()!
    }
  }

  return async (video, onSeen) => {
    const { seconds } = video
    const stride = Math.ceil((seconds * FACE_RATE) / MOST_LOOKS)
    const cuts: number[] = []
    const looks: Look[] = []
    for await (const piece of piecesOf(video)) {
      cuts.push(...piece.cuts)
      for (const { time, pixels } of piece.frames) {
        const last = looks.at(-1)
        if (last && time <= last.time) continue
        const isNewShot = piece.cuts.some((cut) => cut <= time && cut > (last?.time ?? 0))
        if (last && !isNewShot && looks.length % stride > 0) {
          looks.push({ ...last, time })
          continue
        }
        const faces = await (await detector()).detect(pixels())
        looks.push({ time, faces, light: lightOf(pixels(), faces) })
      }
      onSeen(Math.min(1, (looks.at(-1)?.time ?? 0) / seconds))
    }
    const scenes = scenesOf(cuts, seconds)
    const tracks = scenes
      .flatMap((scene) =>
        tracksOf(looks.filter(({ time }) => time >= scene.start && time < scene.end)),
      )
      .map((samples, id) => ({ id, samples }))
    return {
      found: { face_fps: FACE_RATE, scenes, tracks, boxes: [] },
      lights: looks.map(({ time, light }) => ({ time, ...light })),
    }
  }
}

function scenesOf(cuts: number[], end: number): FaceDetections['scenes'] {
  const starts = [0]
  for (const cut of cuts) {
    if (Math.min(cut - starts.at(-1)!, end - cut) >= SHORTEST_SHOT_SECONDS) starts.push(cut)
  }
  return starts.map((from, id) => ({ id, start: from, end: starts[id + 1] ?? end }))
}
