/*
 * Shows the uncropped source of the framed clip at the playhead, dimmed outside the regions that
 * its layout uses. The source is drawn from a project made of that one clip, and the shots lie
 * above it in the same pixel size. While a shot is dragged, the overlay follows the store's draft,
 * so the frames move before anything is applied. Until clip and medium are both there, a
 * placeholder of the same size takes the place.
 */
import type { EditorDocumentStore, FramedClip } from '@kavrix/editor-document'
import { useId, useMemo, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import {
  clipAssetId,
  type PictureSize,
  PreviewViewCanvas,
  singleClipProject,
} from '../../canvas/views/index.ts'
import type { EditorHost } from '../../host/index.ts'
import {
  cropToRegion,
  isFramingLocked,
  mainRowFramedClips,
  placementShotOrder,
  placementsOf,
  useFramedClip,
  useIsOnScreen,
} from '../edits/index.ts'
import { shotColourOf } from '../layouts/index.ts'
import { FramingShot } from './framing-shot.tsx'
import { framingSourceAspect } from './framing-sizes.ts'

type FramingSourceEditorProps = { host: EditorHost; height: number; store: EditorDocumentStore }

/** The whole source of the framed clip, with the regions that its layout shows. */
export function FramingSourceEditor({ host, height, store }: FramingSourceEditorProps) {
  const { editor, project } = host
  const clip = useFramedClip(host)
  // With no opened picture the aspect is 1, so the box is square. At a height of 400, a 1920 by
  // 1080 source makes it about 711 wide.
  const width = height * framingSourceAspect(host)
  const media = clip && editor?.getMedia().get(clipAssetId(clip))
  const { fps } = project.timeline
  // The host is replaced for changes such as a new selection. The memo keeps the snapshot the same
  // through those, and it stays undefined as long as the medium is not open.
  const snapshot = useMemo(
    () => clip && media && singleClipProject(clip, media, fps, { width, height }, clip.startTicks),
    [clip, media, fps, width, height],
  )
  const isOnScreen = useIsOnScreen(host, clip)

  if (!clip || !snapshot) return <MissingSource host={host} clip={clip} size={{ width, height }} />
  return (
    <div
      className="relative isolate shrink-0 select-none"
      style={{ width, height, backgroundColor: project.display.backgroundColor }}
    >
      {isOnScreen && (
        <>
          <PreviewViewCanvas
            editor={editor}
            id="framing-source"
            snapshot={snapshot}
            stillTicks="playhead"
            width={width}
            height={height}
          />
          <Shots host={host} store={store} clip={clip} size={{ width, height }} />
        </>
      )}
    </div>
  )
}

/**
 * The box can be blank: when the project has framed clips but none is current, neither message
 * applies. With a clip, the text depends on whether its asset is among the media failures.
 */
function MissingSource({
  host,
  clip,
  size,
}: {
  host: EditorHost
  clip?: FramedClip
  size: PictureSize
}) {
  const { t } = useTranslation('native-editor')
  const hasFailed = clip && host.mediaFailures.some(({ assetId }) => assetId === clipAssetId(clip))
  return (
    <div
      className="grid shrink-0 place-items-center rounded-large border border-dashed border-outline bg-surface-variant p-6 text-center text-body-2 text-on-surface-muted"
      style={size}
    >
      {mainRowFramedClips(host.project).length === 0 && t('framing_source_empty')}
      {clip && t(hasFailed ? 'framing_failed' : 'framing_preparing')}
    </div>
  )
}

type ShotsProps = {
  host: EditorHost
  store: EditorDocumentStore
  clip: FramedClip
  size: PictureSize
}

function Shots({ host, store, clip, size }: ShotsProps) {
  // The mask is referenced by id, which has to be unique in the whole page.
  const maskId = useId()
  const draft = useSyncExternalStore(store.subscribeDraft, store.getDraft)
  // A draft holds the clip as the drag would leave it. Without a draft, or when the draft lacks
  // the clip, the given clip is shown.
  const shown = (draft && mainRowFramedClips(draft).find(({ id }) => id === clip.id)) ?? clip
  if (!shown.layout) return null
  const order = placementShotOrder(shown)
  // The reverse of the division in `FramingShot`: an `x` of 0.25 becomes 200 when the source is
  // drawn 800 wide.
  const regions = placementsOf(shown).map(({ crop }) => {
    const { x, y, width, height } = cropToRegion(crop)
    return {
      x: x * size.width,
      y: y * size.height,
      width: width * size.width,
      height: height * size.height,
    }
  })
  // In the mask, white keeps and the default black fill of the regions cuts out, so the
  // half-opaque sheet darkens only what no shot shows.
  return (
    <>
      <svg aria-hidden className="pointer-events-none absolute inset-0" {...size}>
        <mask id={maskId}>
          <rect {...size} fill="white" />
          {regions.map((region, placement) => (
            <rect key={placement} {...region} />
          ))}
        </mask>
        <rect {...size} opacity={0.5} mask={`url(#${maskId})`} />
      </svg>
      {regions.map((region, placement) => (
        <FramingShot
          key={placement}
          host={host}
          clipId={clip.id}
          placement={placement}
          region={region}
          bounds={size}
          colour={shotColourOf(order[placement] ?? placement)}
          disabled={isFramingLocked(host.project)}
        />
      ))}
    </>
  )
}
