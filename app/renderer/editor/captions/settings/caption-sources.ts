import {
  allLayers,
  type EditorDocument,
  type Layer,
  type MediaReference,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'

import { toGsUrl } from '../../../foundation/api/index.ts'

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
  const main = clipsByHash(rows.filter(isMain), references)
  const others = clipsByHash(
    rows.filter((row) => !isMain(row)),
    references,
  )
  for (const hash of main.keys()) others.delete(hash)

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
        captioned: clips.some(({ captioned }) => captioned !== undefined),
      }
    })
  return [...sourcesOf('main', main), ...sourcesOf('media', others)]
}

function clipsByHash(
  rows: readonly Layer[],
  references: ReadonlyMap<string, MediaReference>,
): Map<string, VideoClip[]> {
  const clips = rows
    .flatMap((row) => row.clips.filter((clip) => clip.kind === 'video'))
    .sort((a, b) => a.startTicks - b.startTicks)
  const groups = Map.groupBy(clips, ({ video }) => hashOf(references.get(video.assetId)) ?? '')
  groups.delete('')
  return groups
}

function hashOf(reference: MediaReference | undefined): string | undefined {
  const source = reference?.source
  if (source?.type === 'media-storage') return source.contentHash
  return source?.type === 'url' ? toGsUrl(source.url) : undefined
}
