import { deepEqual, type TextClip } from '@kavrix/editor-document'
import { useEffect, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { type LayoutFrame, type LayoutFraming, LayoutOptionButton } from '../../layouts/index.ts'
import { createClipPreviewPainter, PREVIEW_HEIGHT, PREVIEW_WIDTH } from '../../previews/index.ts'
import {
  type AgentHookText,
  hookAnimationsFor,
  hookPresetIds,
  type HookTextLook,
} from '../headline/index.ts'
import { headlineMotionAt } from './headline-motion.ts'
import { renderHookTextPreview } from './render-hook-text-preview.ts'
import { useHookFontsReady } from './use-hook-fonts-ready.ts'

export type HookTextStyles = {
  look: HookTextLook
  original: AgentHookText | null
  /** Of the headline in the clip. */
  headline: TextClip | undefined
  applyLook: (look: HookTextLook) => void
}

/** The clip's opening as the player shows it; the headline's centre is a share of its height. */
export type OpeningPicture = {
  still: LayoutFrame | null
  framing: LayoutFraming | null
  headlineCentre: number
}

type HookStylePickerProps = { textStyles: HookTextStyles; text: string; source: OpeningPicture }

const PRESET_LOOKS: HookTextLook[] = hookPresetIds.map((style) => ({ kind: 'preset', style }))
const ALL_LOOKS: HookTextLook[] = [{ kind: 'original' }, ...PRESET_LOOKS]

export function HookStylePicker({ textStyles, text, source }: HookStylePickerProps) {
  const { t } = useTranslation('collection_v2')
  const { original, applyLook } = textStyles
  const titleId = useId()
  const [highlighted, setHighlighted] = useState<string | null>(null)
  const areFontsReady = useHookFontsReady(original)
  const shownText = text.trim() || t('hook.placeholder')
  return (
    <div role="group" aria-labelledby={titleId}>
      <h4 id={titleId} className="mb-2 text-caption-highlight text-on-surface-muted">
        {t('hook.style')}
      </h4>
      <div className="-mx-0.5 grid max-w-100 grid-cols-3 gap-1 @[22rem]:grid-cols-5 @[22rem]:gap-0">
        {(original ? ALL_LOOKS : PRESET_LOOKS).map((look) => {
          const name = look.kind === 'preset' ? look.style : look.kind
          return (
            <LayoutOptionButton
              key={name}
              label={t(`hook.text_styles.${name}`)}
              isSelected={deepEqual(look, textStyles.look)}
              onSelect={() => applyLook(look)}
              onHighlight={(isHighlighted) => setHighlighted(isHighlighted ? name : null)}
              visual={
                <HookLookPreview
                  key={String(areFontsReady)}
                  look={look}
                  original={original}
                  headline={textStyles.headline}
                  isPlaying={name === highlighted}
                  text={shownText}
                  {...source}
                />
              }
            />
          )
        })}
      </div>
    </div>
  )
}

type PreviewProps = OpeningPicture &
  Pick<HookTextStyles, 'look' | 'original' | 'headline'> & { text: string; isPlaying: boolean }

/** At rest, and moving as in the clip while somebody looks closer. */
function HookLookPreview({
  look,
  original,
  headline,
  isPlaying,
  text,
  still,
  framing,
  headlineCentre,
}: PreviewProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useEffect(() => {
    const context = canvas.current?.getContext('2d')
    if (!context) return undefined
    const paintStill = createClipPreviewPainter(context, { framing, captions: null })
    function draw(seconds?: number): void {
      context!.clearRect(0, 0, PREVIEW_WIDTH, PREVIEW_HEIGHT)
      if (still) paintStill(still, 0)
      const animations = hookAnimationsFor(look, original, headline)
      const motion = seconds === undefined ? undefined : headlineMotionAt(animations, seconds)
      renderHookTextPreview(context!, look, original, text, headlineCentre, motion)
    }
    draw()
    if (!isPlaying || matchMedia('(prefers-reduced-motion: reduce)').matches) return undefined
    const start = performance.now()
    let request = requestAnimationFrame(function pass(now) {
      draw(Math.max(0, now - start) / 1000)
      request = requestAnimationFrame(pass)
    })
    return () => cancelAnimationFrame(request)
  }, [look, original, headline, isPlaying, text, still, framing, headlineCentre])
  return (
    <canvas ref={canvas} width={PREVIEW_WIDTH} height={PREVIEW_HEIGHT} className="block w-full" />
  )
}
