/*
 * Holds the demo sources with their clips and works out where a source's picture and video are.
 * sourceOf builds the table once, while the module loads, and derives the clip paths from the
 * source id and the clip's place. Clips keep bare paths, whereas a source's picture becomes a full
 * address when sourceAddressesOf is asked.
 */
import { cdnUrlOf } from '../../foundation/configuration/index.ts'
import type { TranslationKey } from '../../foundation/locale/index.ts'

/**
 * Must stand above DEMO_SOURCES: sourceOf is hoisted, but it reads this constant while the table
 * is being built.
 */
const DEMO_CLIP_FOLDER = '/demos_v2/light'

export type DemoSourceId = 'podcast' | 'stream' | 'gaming' | 'youtube'

export type DemoClip = { videoPath: string; posterPath: string; title: string; score: number }

export type DemoSource = {
  id: DemoSourceId
  label: TranslationKey
  creator: string
  sourceTitle: string
  /** Only for a source that is on YouTube. */
  youtubeId?: string
  sourceDurationSeconds: number
  clips: readonly DemoClip[]
}

type SourceAddresses = { sourceUrl?: string; sourceThumbnailUrl: string }

/**
 * Each line gives the title, the length in seconds and the clips with their scores. The order of
 * clips matters: their place names the files, so moving one pairs its title with another video.
 */
export const DEMO_SOURCES: Record<DemoSourceId, DemoSource> = {
  podcast: sourceOf('podcast', 'Small Hours, episode 48: starting over at forty', 8206, [
    ['The day I handed in my notice', 92],
    ['Nobody is ready. Start anyway', 88],
    ['What my first customer taught me', 87],
    ['The one habit that stayed', 82],
  ]),
  stream: sourceOf('stream', 'Friday night live: you ask, I answer', 2818, [
    ['Chat guessed it in one try', 93],
    ['My worst stream ever', 91],
    ['This question broke me', 93],
    ['How I plan a whole week', 82],
  ]),
  gaming: sourceOf('gaming', 'One life left: the final tower', 1512, [
    ['One heart, one jump', 95],
    ['The shortcut nobody takes', 86],
    ['I should not have opened that', 83],
    ['Last second, last boss', 91],
  ]),
  youtube: sourceOf('youtube', 'I cooked one dish for thirty days', 2596, [
    ['Day one was a disaster', 95],
    ['The trick is cold butter', 91],
    ['Stop stirring. Seriously', 91],
    ['What thirty days changed', 90],
  ]),
}

/** Where a source can be watched, if anywhere, and its picture. */
export function sourceAddressesOf({ id, youtubeId }: DemoSource): SourceAddresses {
  // A YouTube id takes the place of the CDN picture and is the only way to get a sourceUrl.
  if (youtubeId) return youtubeSourceOf(youtubeId)
  return { sourceThumbnailUrl: cdnUrlOf(`${DEMO_CLIP_FOLDER}/${id}-source.jpg`) }
}

function youtubeSourceOf(videoId: string): SourceAddresses {
  return {
    sourceUrl: `https://www.youtube.com/watch?v=${videoId}`,
    sourceThumbnailUrl: `https://i.ytimg.com/vi/${videoId}/maxresdefault.jpg`,
  }
}

function sourceOf(
  id: DemoSourceId,
  sourceTitle: string,
  sourceDurationSeconds: number,
  clips: readonly (readonly [title: string, score: number])[],
): DemoSource {
  return {
    id,
    label: `workspace:demos.items.${id}`,
    creator: 'Kavrix demo',
    sourceTitle,
    sourceDurationSeconds,
    clips: clips.map(([title, score], place) => {
      // Places count from 0 and files from 1, so the first podcast clip is podcast-1.mp4 with
      // podcast-1.jpg.
      const path = `${DEMO_CLIP_FOLDER}/${id}-${place + 1}`
      return { videoPath: `${path}.mp4`, posterPath: `${path}.jpg`, title, score }
    }),
  }
}
