import { readFileSync } from 'node:fs'

import type { Aspect } from '@kavrix/service-records'

import { type Script, scriptOf, type WrittenShot } from '../drawing/script.ts'

type WrittenClip = { title: string; score: number }

type WrittenVideo = {
  title: string
  fileName: string
  folder: string | null
  /** Its result lies in no collection. */
  isLoose?: boolean
  hoursAgo: number
  aspect: Aspect
  /** What was asked for to get the clips. */
  request?: string
  /** An edit of the whole video. */
  edit?: { title: string; request: string; level: 'basic' | 'advanced' }
  passages: { clip?: WrittenClip; shots: WrittenShot[] }[]
}

export type SampleClip = WrittenClip & { startMs: number; endMs: number }
export type SampleVideo = Omit<WrittenVideo, 'passages'> & { script: Script; clips: SampleClip[] }

const CONTENT = JSON.parse(
  readFileSync(new URL('../../content/samples.json', import.meta.url), 'utf8'),
) as { folders: string[]; videos: WrittenVideo[] }

export const SAMPLE_FOLDERS = CONTENT.folders

export const SAMPLE_VIDEOS = CONTENT.videos.map(({ passages, ...video }): SampleVideo => {
  const written = passages.flatMap(({ shots }) => shots)
  const script = scriptOf(written)
  const timed = (shot?: WrittenShot) => script[written.indexOf(shot!)]!
  const clips = passages.flatMap(({ clip, shots }) =>
    clip ? [{ ...clip, startMs: timed(shots[0]).startMs, endMs: timed(shots.at(-1)).endMs }] : [],
  )
  return { ...video, script, clips }
})
