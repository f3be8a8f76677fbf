/*
 * Shows the chosen scene with its crop boxes and moves between scenes by button or arrow key. The
 * scene index is not kept here: buttons and keys go through `choices`, and so do dragged crops,
 * and the new state comes back as props.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type Ref, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'
import { sourceAspectOnDisplay } from '../layouts/geometry/index.ts'
import { HighlightsFramingEditor } from '../layouts/index.ts'
import type { LayoutChoices } from './use-layout-choices.ts'
import { useSceneArrowKeys } from './use-scene-arrow-keys.ts'

type ScenePickerProps = {
  choices: LayoutChoices
  sourceAspect: number
  displayAspect: number
  canvasRef: Ref<HTMLCanvasElement>
}

/** However square the source, the layouts below it stay in view. */
const TALLEST_EDITOR = '32dvh'

/**
 * The editor's height is limited through its width, so that its shape holds: at 16:9 the width
 * stops at 32 × 1.78, about 57dvh, which makes it 32dvh high. The progress bar counts the current
 * scene as done, so the second of three fills two thirds.
 */
export function ScenePicker({ choices, sourceAspect, displayAspect, canvasRef }: ScenePickerProps) {
  const { t } = useTranslation('collection_v2')
  const { sceneIndex, sceneCount, selectScene } = choices
  const picker = useRef<HTMLDivElement>(null)
  useSceneArrowKeys(picker, choices)
  // With no scenes this gives 'scene 1 of 1', both buttons disabled and no progress bar, and keeps
  // the bar's width from dividing by zero.
  const total = Math.max(1, sceneCount)
  // Holds the props that both buttons share. At index 2 of 3, a step of 1 gives 3 and is disabled,
  // while -1 gives 1 and stays open.
  const stepBy = (step: number) =>
    ({
      size: 'sm',
      variant: 'ghost',
      intent: 'basic',
      disabled: sceneIndex + step < 0 || sceneIndex + step >= total,
      onClick: () => selectScene(sceneIndex + step),
    }) as const

  return (
    <div ref={picker} className="shrink-0 px-4 pb-4">
      <div className="flex items-center justify-between gap-2">
        <IconButton aria-label={t('framing.previous_scene')} {...stepBy(-1)}>
          <ChevronLeft />
        </IconButton>
        <p aria-live="polite" className="text-body-2 font-semibold tabular-nums">
          {t('framing.scene', { current: sceneIndex + 1, total })}
        </p>
        <IconButton aria-label={t('framing.next_scene')} {...stepBy(1)}>
          <ChevronRight />
        </IconButton>
      </div>
      {total > 1 && (
        <div aria-hidden className="mt-1 h-0.75 overflow-hidden rounded-full bg-outline">
          <div
            className="h-full rounded-full bg-main-solid transition-[width] motion-reduce:transition-none"
            style={{ width: `${((sceneIndex + 1) / total) * 100}%` }}
          />
        </div>
      )}
      <div
        className="mx-auto mt-3"
        style={{ aspectRatio: sourceAspect, maxWidth: `calc(${TALLEST_EDITOR} * ${sourceAspect})` }}
      >
        <HighlightsFramingEditor
          framing={choices.framing}
          sourceAspect={sourceAspectOnDisplay(sourceAspect, displayAspect)}
          engineSource={{ canvasRef }}
          onRegionChange={choices.updateRegion}
        />
      </div>
    </div>
  )
}
