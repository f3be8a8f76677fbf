import { ChevronUpIcon, LayoutGridIcon } from 'lucide-react'
import { useEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import type { PublicCaptionStyle } from '../../foundation/api/index.ts'
import { type LayoutFrame, LayoutOptionButton } from '../layouts/index.ts'
import {
  type CaptionStyleRecord,
  captionStyleRecordOf,
  type ClipPreviewOptions,
  createClipPreviewPainter,
  PREVIEW_HEIGHT,
  PREVIEW_WIDTH,
  useLoadedCaptionFont,
} from '../previews/index.ts'
import type { SpokenWord } from '../words/index.ts'
import { captionPreviewTime, visibleStyles } from './caption-choices.ts'
import type { ClipCaptions } from './use-clip-captions.ts'

const COLLAPSED_STYLE_COUNT = 5
const PICTURE = 'grid aspect-9/16 w-full place-items-center'

/** A frame of the clip to draw the styles on. */
export type CaptionStill = Pick<ClipPreviewOptions, 'framing' | 'captionTransform'> & {
  frame: LayoutFrame
  time: number
  words: readonly SpokenWord[]
}

export function CaptionStyleGrid({
  captions,
  still,
  isLive,
}: {
  captions: ClipCaptions
  still: CaptionStill | null
  /** Otherwise only a style without a picture of its own is drawn on the still. */
  isLive: boolean
}) {
  const { t } = useTranslation('collection_v2')
  const { styles, selectedStyleId, isShown } = captions
  const [isExpanded, setExpanded] = useState(false)
  const listed = isExpanded ? styles : visibleStyles(styles, selectedStyleId, COLLAPSED_STYLE_COUNT)
  return (
    <div
      inert={!isShown}
      className={cn(
        // In a wide and low sheet a tile would be taller than all that is seen of it.
        '-mx-0.5 grid max-w-[min(25rem,60dvh)] grid-cols-3 gap-1 transition-opacity',
        !isShown && 'opacity-dim-3',
      )}
    >
      {listed.map((style) => (
        <LayoutOptionButton
          key={style.id}
          label={style.name}
          isSelected={style.id === selectedStyleId}
          onSelect={() => captions.selectStyle(style)}
          visual={
            <span className={PICTURE}>
              <StylePicture style={style} still={isLive || !style.previewUrl ? still : null} />
            </span>
          }
        />
      ))}
      {styles.length > COLLAPSED_STYLE_COUNT && (
        <button
          type="button"
          aria-expanded={isExpanded}
          className="group/option focus-ring flex min-w-0 flex-col gap-1.5 rounded-extra-large p-1.5 text-small text-on-surface-muted"
          onClick={() => setExpanded(!isExpanded)}
        >
          <span
            className={cn(
              PICTURE,
              'rounded-large bg-wash/5 transition-colors group-hover/option:bg-wash/10',
            )}
          >
            {isExpanded ? (
              <ChevronUpIcon aria-hidden className="size-5" />
            ) : (
              <LayoutGridIcon aria-hidden className="size-5" />
            )}
          </span>
          {t(isExpanded ? 'clips_studio.see_less' : 'captions.see_all')}
        </button>
      )}
    </div>
  )
}

function StylePicture({ style, still }: { style: PublicCaptionStyle; still: CaptionStill | null }) {
  const record = useMemo(() => captionStyleRecordOf(style.data), [style.data])
  if (still && record) return <LiveStylePreview record={record} still={still} />
  if (!style.previewUrl) return null
  return (
    // The picture is wider than the tile; its corner, much enlarged, fills the rest.
    <img
      alt=""
      loading="lazy"
      draggable={false}
      src={style.previewUrl}
      className="size-full min-h-0 bg-size-[3000%_3000%] object-contain"
      style={{ backgroundImage: `url(${JSON.stringify(style.previewUrl)})` }}
    />
  )
}

function LiveStylePreview({ record, still }: { record: CaptionStyleRecord; still: CaptionStill }) {
  const target = useRef<HTMLCanvasElement>(null)
  const isFontLoaded = useLoadedCaptionFont(record.baseStyle?.fontFamily)
  useEffect(() => {
    const { frame, words, time, ...placing } = still
    const captions = isFontLoaded ? { words, styleData: record } : null
    const paint = createClipPreviewPainter(target.current!.getContext('2d')!, {
      ...placing,
      captions,
    })
    paint(frame, captionPreviewTime(words, time))
  }, [record, still, isFontLoaded])
  return <canvas ref={target} width={PREVIEW_WIDTH} height={PREVIEW_HEIGHT} className="size-full" />
}
