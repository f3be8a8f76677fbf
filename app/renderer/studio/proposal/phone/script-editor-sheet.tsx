/*
 * Shows a full-screen editor for the script, with a vertical slider for the text size beside the
 * text. Typed text stays in a local draft and reaches the parent through `onSave` when the done
 * button is pressed; closing drops it. The text size takes another path: a drag or an arrow key
 * sends each step straight to the parent, and cancelling the text does not take it back.
 */
import { CheckIcon, XIcon } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  Dialog,
  DialogContent,
  DialogPortal,
  DialogTitle,
  IconButton,
} from '../../../design-system/index.ts'
import { LARGEST_TEXT_STEP, PROMPTER_TEXT_STEPS } from './prompter-look.ts'
import { between, useHandleDrag } from './use-handle-drag.ts'

type TextSize = { textStep: number; onTextStepChange: (step: number) => void }

type EditorProps = TextSize & { text: string; onSave: (text: string) => void; onClose: () => void }

/**
 * A key that is missing here gives undefined, which `onKeyDown` takes as not meant for the slider.
 */
const ARROW_STEPS: Record<string, number> = { ArrowUp: 1, ArrowDown: -1 }

/** Mounted anew for every opening, so that a cancelled change is gone. */
export function ScriptEditorSheet({ text, onSave, onClose, ...size }: EditorProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  // Takes `text` at the first render only, so a later change of the prop does not overwrite what
  // is being typed.
  const [draft, setDraft] = useState(text)
  const field = useRef<HTMLTextAreaElement>(null)
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogPortal>
        <DialogContent
          size="fullscreen"
          initialFocus={field}
          className="border-0 bg-black p-0 text-white not-has-data-dialog-footer:pb-0"
        >
          <header className="flex items-center justify-between p-3 pt-[calc(env(safe-area-inset-top)+12px)]">
            <IconButton
              variant="ghost"
              intent="overlay"
              aria-label={t('camera.cancel')}
              onClick={onClose}
            >
              <XIcon />
            </IconButton>
            <DialogTitle className="rounded-full bg-white/15 px-4 py-1.5 text-body-2 font-semibold text-white">
              {t('camera.editor_title')}
            </DialogTitle>
            <IconButton
              variant="solid"
              intent="main"
              shape="pill"
              aria-label={t('tools.done')}
              onClick={() => onSave(draft)}
            >
              <CheckIcon />
            </IconButton>
          </header>
          <textarea
            ref={field}
            aria-label={t('camera.editor_title')}
            placeholder={t('camera.editor_placeholder')}
            value={draft}
            onChange={({ target }) => setDraft(target.value)}
            className={cn(
              PROMPTER_TEXT_STEPS[size.textStep],
              'min-h-0 flex-1 resize-none py-4 pr-16 pl-5 leading-snug font-bold caret-error outline-none placeholder:text-white/40',
            )}
          />
          <TextSizeSlider {...size} label={t('camera.editor_size')} />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

function TextSizeSlider({ textStep, onTextStepChange, label }: TextSize & { label: string }) {
  // The share of the rail below the pointer during a drag, undefined otherwise. It lets the knob
  // follow the finger smoothly while the text size moves in whole steps.
  const [draggedTo, setDraggedTo] = useState<number>()
  // The last of five steps has index 4, so at rest step 2 stands at 2 / 4 = 50%. A drag to 0 still
  // counts, since `??` passes over undefined and null only.
  const height = `${(draggedTo ?? textStep / LARGEST_TEXT_STEP) * 100}%`
  const dragging = useHandleDrag(
    ({ currentTarget }) => {
      const rail = currentTarget.getBoundingClientRect()
      return ({ y }) => {
        // Client y grows downwards, so the share is measured from the bottom. On a rail from 100
        // to 324, y = 156 gives 168 / 224 = 0.75, which is step 3; beyond the ends it stays 0 or
        // 1.
        const fraction = between(0, (rail.bottom - y) / rail.height, 1)
        setDraggedTo(fraction)
        onTextStepChange(Math.round(fraction * LARGEST_TEXT_STEP))
      }
    },
    () => setDraggedTo(undefined),
  )

  function onKeyDown(event: KeyboardEvent): void {
    const step = ARROW_STEPS[event.key]
    // Leaves other keys, such as Tab, their usual effect.
    if (!step) return
    // Keeps the arrow from scrolling as well.
    event.preventDefault()
    onTextStepChange(between(0, textStep + step, LARGEST_TEXT_STEP))
  }

  return (
    <div className="absolute top-1/2 right-2 flex -translate-y-1/2 flex-col items-center gap-4 font-bold select-none">
      <span aria-hidden className="text-headline-1">
        A
      </span>
      <div
        {...dragging}
        role="slider"
        tabIndex={0}
        aria-label={label}
        aria-orientation="vertical"
        aria-valuemin={0}
        aria-valuemax={LARGEST_TEXT_STEP}
        aria-valuenow={textStep}
        className="focus-ring flex h-56 w-11 cursor-pointer touch-none justify-center rounded-full"
        onKeyDown={onKeyDown}
      >
        <div className="flex w-1 items-end rounded-full bg-white/30">
          <div className="relative w-full rounded-full bg-white" style={{ height }}>
            <div className="absolute -top-3 -left-2.5 size-6 rounded-full bg-white" />
          </div>
        </div>
      </div>
      <span aria-hidden className="text-caption">
        A
      </span>
    </div>
  )
}
