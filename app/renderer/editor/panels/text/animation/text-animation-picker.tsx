/*
 * Lets the user choose an animation for the intro, outro or loop of the selected text and set its
 * length. The tab decides the phase, and the catalogue is filtered down to it. A choice is applied
 * as an edit on the host, after which the affected stretch is played from the store's new project.
 * What is selected is derived from the clip on each render and not kept as state, so undo and
 * outside edits show up by themselves.
 */
import {
  findClip,
  phaseAnimationLength,
  retimeTextAnimation,
  secondsToTicks,
  type TextClip,
} from '@kavrix/editor-document'
import { BanIcon } from 'lucide-react'
import { Fragment, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Spinner, TabList } from '../../../../design-system/index.ts'
import { playStretch } from '../../../commands/index.ts'
import { editOf, type EditorHost, type SidePanelProps } from '../../../host/index.ts'
import { SliderInputField } from '../../../inspector/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { useCatalogItems } from '../../catalog/index.ts'
import { PanelBody, PanelFrame, useCloseWithout } from '../../parts/index.ts'
import type { TextAnimationPreset, TextPhase } from '../presets/index.ts'
import { selectedTextItem } from '../text-style.ts'
import {
  animationPreviewWindow,
  applyPresetEdit,
  maxTextAnimationTicks,
  presetInForce,
  removePhaseEdit,
  roundedSecondsOf,
  textAnimationStepSeconds,
} from './animation-edits.ts'
import { AnimationPreviewCard } from './animation-preview-card.tsx'

const textAnimationPhaseTitles = { in: 'intro', out: 'outro', loop: 'loop' } as const
/**
 * The order of the tabs.
 */
const textAnimationPhases = ['in', 'out', 'loop'] as const
/**
 * Has to agree with the grid-cols-3 class below, since row ends and the pointer of the duration
 * box are computed from it.
 */
const textAnimationColumns = 3

type PhaseProps = { host: EditorHost; text: TextClip; phase: TextPhase }

export function TextAnimationPicker({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation(['editor', 'native-editor'])
  const [phase, setPhase] = useState<TextPhase>('in')
  const text = selectedTextItem(host)
  // Stands before the early return because hooks must run on every render, also when no text is
  // selected.
  useCloseWithout(text, onClose)
  if (!text) return null
  const title = t('native-editor:text_style.animation')
  return (
    <PanelFrame>
      <PanelHeader title={title} onClose={onClose} />
      <TabList
        isFullWidth
        className="mx-4 shrink-0"
        ariaLabel={title}
        value={phase}
        onChange={setPhase}
        tabs={textAnimationPhases.map((value) => ({
          value,
          label: t(`text_animation.${textAnimationPhaseTitles[value]}`),
        }))}
      />
      <PanelBody className="pt-4">
        <PhasePresets key={`${text.id}:${phase}`} host={host} text={text} phase={phase} />
      </PanelBody>
    </PanelFrame>
  )
}

/**
 * Narrows the catalogue to one phase and gives its items the shape that applyPresetEdit takes;
 * null preview addresses become undefined.
 */
function useTextAnimationPresets(phase: TextPhase) {
  const { data = [], isPending, isError } = useCatalogItems('text-animation')
  const presets = data
    .filter(({ payload }) => payload.phase === phase)
    .map(({ itemId, name, payload, variant }): TextAnimationPreset => ({
      id: itemId,
      name,
      category: phase,
      data: payload,
      videoPreviewUrl: variant.previewUrl ?? undefined,
      thumbnailPreviewUrl: variant.thumbnailUrl ?? undefined,
    }))
  return { presets, isPending, isError }
}

function PhasePresets({ host, text, phase }: PhaseProps) {
  const { t } = useTranslation('editor')
  const { presets, isPending, isError } = useTextAnimationPresets(phase)
  if (isPending) return <Spinner size="md" intent="main" className="mx-auto mt-8 block" />
  // An error hides the grid only when there is nothing to show; presets that are already loaded
  // stay usable.
  if (isError && presets.length === 0) {
    return (
      <p role="alert" className="mt-8 text-center text-body-2 text-on-surface-muted">
        {t('assets_sidebar.fetch_error')}
      </p>
    )
  }

  const inForce = presetInForce(text, phase)
  // The "none" cell passes undefined. It and a second press on the preset in force both remove the
  // phase, and nothing is played then.
  const choose = (preset: TextAnimationPreset | undefined) =>
    host.run(() => {
      if (!preset || preset.id === inForce) return host.apply(removePhaseEdit(text.id, phase))
      host.apply(applyPresetEdit(text.id, preset))
      // Comes after the edit, as it plays what the store holds at that moment.
      playPhase(host, text.id, phase)
    })

  // The leading undefined is the "none" cell, so presets start at index 1.
  const cells = [undefined, ...presets]
  // With no animation, undefined matches the first cell and gives 0. A preset that is not in the
  // catalogue gives -1, so no cell is marked and no duration box appears.
  const selected = cells.findIndex((preset) => preset?.id === inForce)
  const column = selected % textAnimationColumns
  // Index of the last cell in the selected row. With 8 cells, selected 4 is in column 1 and its
  // row ends at min(8, 6) - 1 = 5; selected 7 ends at min(8, 9) - 1 = 7, as its row is short.
  const rowEnd = Math.min(cells.length, selected - column + textAnimationColumns) - 1
  return (
    <div className="grid grid-cols-3 gap-x-2 gap-y-3">
      {cells.map((preset, index) => (
        <Fragment key={preset?.id ?? ''}>
          <AnimationPreviewCard
            name={preset?.name ?? t('text_animation.picker_none')}
            thumbnail={preset?.thumbnailPreviewUrl}
            video={preset?.videoPreviewUrl}
            mark={
              !preset && (
                <BanIcon className={selected === 0 ? 'invisible' : 'size-6'} strokeWidth={1.5} />
              )
            }
            selected={index === selected}
            onSelect={() => choose(preset)}
          />
          {selected > 0 && index === rowEnd && (
            <DurationBox host={host} text={text} phase={phase} column={column} />
          )}
        </Fragment>
      ))}
    </div>
  )
}

/**
 * Sets the length of the phase, from one step up to the clip's limit, and replays it after a
 * change. The small rotated square points at the middle of the selected column: column 0 gives 1/6
 * of the width, column 1 gives 3/6.
 */
function DurationBox({ host, text, phase, column }: PhaseProps & { column: number }) {
  const { t } = useTranslation('editor')
  return (
    <div className="relative col-span-full rounded-extra-large bg-surface-variant p-3">
      <span
        className="absolute -top-1 size-2.5 -translate-x-1/2 rotate-45 bg-inherit"
        style={{ left: `${((2 * column + 1) / (2 * textAnimationColumns)) * 100}%` }}
      />
      <SliderInputField
        host={host}
        label={t('text_animation.picker_duration')}
        value={roundedSecondsOf(phaseAnimationLength(text, phase))}
        min={textAnimationStepSeconds}
        max={roundedSecondsOf(maxTextAnimationTicks(text))}
        step={textAnimationStepSeconds}
        edit={(seconds) =>
          editOf((project) => retimeTextAnimation(project, text.id, phase, secondsToTicks(seconds)))
        }
        onApplied={() => playPhase(host, text.id, phase)}
      />
    </div>
  )
}

/** Reads the store, since this host's project is still the one from before the edit. */
function playPhase({ editor, run }: EditorHost, textId: string, phase: TextPhase): void {
  // Without an editor there is nothing to play on, and the edit stands without a preview.
  if (!editor) return
  const { project } = editor.store.getSnapshot().document
  const text = findClip(project, textId)
  // The clip is looked up by id again, and may be gone or of another kind by now.
  const stretch = text?.kind === 'text' && animationPreviewWindow(project, text, phase)
  if (!stretch || stretch.end <= stretch.start) return
  // playStretch takes a start and a length, whereas the window holds a start and an end.
  run(() => playStretch(editor, stretch.start, stretch.end - stretch.start))
}
