import { deepEqual } from '@kavrix/editor-document'
import { useEffect, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { type LayoutFrame, type LayoutFraming, LayoutOptionButton } from '../../layouts/index.ts'
import { createClipPreviewPainter, PREVIEW_HEIGHT, PREVIEW_WIDTH } from '../../previews/index.ts'
import { type AgentHookText, hookPresetIds, type HookTextLook } from '../headline/index.ts'
import { renderHookTextPreview } from './render-hook-text-preview.ts'
import { useHookFontsReady } from './use-hook-fonts-ready.ts'

export type HookTextStyles = {
  look: HookTextLook
  original: AgentHookText | null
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
  const areFontsReady = useHookFontsReady(original)
  const shownText = text.trim() || t('hook.placeholder')
  return (
    <div role="group" aria-labelledby={titleId}>
      <h4 id={titleId} className="mb-2 text-caption-highlight text-on-surface-muted">
        {t('hook.style')}
      </h4>
      <div className="-mx-0.5 grid grid-cols-3 gap-1 @[22rem]:grid-cols-5 @[22rem]:gap-0">
        {(original ? ALL_LOOKS : PRESET_LOOKS).map((look) => {
          const name = look.kind === 'preset' ? look.style : look.kind
          return (
            <LayoutOptionButton
              key={name}
              label={t(`hook.text_styles.${name}`)}
              isSelected={deepEqual(look, textStyles.look)}
              onSelect={() => applyLook(look)}
              visual={
                <HookLookPreview
                  key={String(areFontsReady)}
                  look={look}
                  original={original}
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

type PreviewProps = OpeningPicture & Pick<HookTextStyles, 'look' | 'original'> & { text: string }

function HookLookPreview({ look, original, text, still, framing, headlineCentre }: PreviewProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useEffect(() => {
    const context = canvas.current?.getContext('2d')
    if (!context) return
    context.clearRect(0, 0, PREVIEW_WIDTH, PREVIEW_HEIGHT)
    if (still) createClipPreviewPainter(context, { framing, captions: null })(still, 0)
    renderHookTextPreview(context, look, original, text, headlineCentre)
  }, [look, original, text, still, framing, headlineCentre])
  return (
    <canvas ref={canvas} width={PREVIEW_WIDTH} height={PREVIEW_HEIGHT} className="block w-full" />
  )
}
