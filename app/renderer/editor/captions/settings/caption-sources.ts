import {
  allLayers,
  type EditorDocument,
  isSameSourceClip,
  type Layer,
  type MediaReference,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'

import { toGsUrl } from '../../../foundation/api/index.ts'
import { contentSpanOf } from './known-words.ts'

/** A stored video that can be transcribed, with the clips that show it. */
export type CaptionSource = {
  id: string
  kind: 'main' | 'media'
  number?: number
  name?: string
  hash: string
  assetId: string
  clipIds: string[]
  durationSeconds: number
  captioned: boolean
}

export function captionSources({
  project,
  media,
}: Pick<EditorDocument, 'project' | 'media'>): CaptionSource[] {
  const references = new Map(media.map((reference) => [reference.id, reference]))
  const rows = allLayers(project)
  const isMain = ({ id }: Layer) => id === project.timeline.mainLayerId
  const main = clipsByHash(videosOn(rows.filter(isMain)), references)
  // Pictures over what somebody says come without their sound, and would caption what nobody hears.
  const beside = videosOn(rows.filter((row) => !isMain(row)))
  const others = clipsByHash(
    beside.filter(({ audio, captioned }) => audio ?? captioned),
    references,
  )
  for (const [hash, clips] of main) {
    const parts = others.get(hash)?.filter((clip) => isHeardBeside(clips, clip)) ?? []
    main.set(hash, [...clips, ...parts])
    others.delete(hash)
  }

  const sourcesOf = (kind: CaptionSource['kind'], groups: Map<string, VideoClip[]>) =>
    [...groups].map(([hash, clips], index): CaptionSource => {
      const { assetId } = clips[0]!.video
      const name = references.get(assetId)?.name
      return {
        id: `${kind}:${hash}`,
        kind,
        ...((kind === 'media' || groups.size > 1) && { number: index + 1 }),
        ...(name !== undefined && { name }),
        hash,
        assetId,
        clipIds: clips.map(({ id }) => id),
        durationSeconds: ticksToSeconds(clips.reduce((sum, clip) => sum + clip.durationTicks, 0)),
        captioned: clips.every((clip) => clip.captioned ?? isOpeningHook(clip, clips)),
      }
    })
  return [...sourcesOf('main', main), ...sourcesOf('media', others)]
}

/** What a clip opens with has no captions where they come with the same words later. */
const isOpeningHook = (clip: VideoClip, clips: readonly VideoClip[]): boolean =>
  clip.startTicks === 0 &&
  clips.some((other) => {
    const [hook, later] = [contentSpanOf(clip), contentSpanOf(other)]
    const isWithin = later.fromTicks <= hook.fromTicks && hook.toTicks <= later.toTicks
    return other.captioned !== undefined && isWithin
  })

/** Layouts show a clip once more on other rows, which says nothing new. */
function isHeardBeside(clips: readonly VideoClip[], clip: VideoClip): boolean {
  const isHeard = clip.audio !== undefined && clip.audio.muted !== true
  return isHeard && !clips.some((other) => isSameSourceClip(other, clip))
}

const videosOn = (rows: readonly Layer[]): VideoClip[] =>
  rows
    .flatMap((row) => row.clips.filter((clip) => clip.kind === 'video'))
    .sort((a, b) => a.startTicks - b.startTicks)

function clipsByHash(
  clips: readonly VideoClip[],
  references: ReadonlyMap<string, MediaReference>,
): Map<string, VideoClip[]> {
  const groups = Map.groupBy(
    clips,
    ({ video }) => transcriptKeyOf(references.get(video.assetId)) ?? '',
  )
  groups.delete('')
  return groups
}

/** Under which the service finds what is said in a medium; a file of this computer has none. */
export function transcriptKeyOf(reference: MediaReference | undefined): string | undefined {
  const source = reference?.source
  if (source?.type === 'media-storage') return source.contentHash
  return source?.type === 'url' ? toGsUrl(source.url) : undefined
}
