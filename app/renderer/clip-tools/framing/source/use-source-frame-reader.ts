import { useEffect, useEffectEvent, useState } from 'react'

import type { SceneClip } from './scene-track-clips.ts'
import { createSourceFrameReader, type SourceFrameReader } from './source-frame-reader.ts'
import { sourceTargetOf } from './sync-source-video.ts'

type FollowedPlayback = { isPlaying: boolean; getCurrentTime: () => number }

export function useSourceFrameReader(
  url: string,
  clips: readonly SceneClip[],
  playback: FollowedPlayback,
): SourceFrameReader {
  const [reader] = useState(createSourceFrameReader)
  const targetNow = useEffectEvent(() =>
    sourceTargetOf(clips, playback.getCurrentTime(), playback.isPlaying),
  )
  useEffect(() => reader.follow(url, () => targetNow()), [reader, url])
  return reader
}
