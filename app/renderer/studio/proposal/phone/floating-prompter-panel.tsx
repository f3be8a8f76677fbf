/*
 * Floats the script over the camera picture in a panel that is moved by its top bar and resized at
 * its lower corner. Both drags use the same hook, whose callback returns a handler for the
 * movement or undefined to refuse the drag. Position and height are state of the panel, so hiding
 * it, which unmounts it, brings back the first ones. Without a script, a placeholder that opens
 * the editor takes the place of the text.
 */
import { PencilIcon, SlidersHorizontalIcon, XIcon } from 'lucide-react'
import { type RefObject, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton, type IconButtonProps } from '../../../design-system/index.ts'
import type { ProposalRecorder } from '../../capture/index.ts'
import type { PrompterLook } from './prompter-look.ts'
import { ScrollingPrompterText } from './scrolling-prompter-text.tsx'
import { between, useHandleDrag } from './use-handle-drag.ts'

type FloatingPrompterPanelProps = {
  session: ProposalRecorder
  look: PrompterLook
  isPreviewing: boolean
  onOpenSettings: () => void
  onHide: () => void
  onEdit: () => void
}

/**
 * Pixels of the text area alone, without the bar above it.
 */
const TEXT_HEIGHT = { first: 150, min: 96, max: 420 }
/**
 * Pixels kept free at the bottom of the picture, so that the panel cannot be dragged over the
 * record button.
 */
const ROOM_FOR_CONTROLS = 150

function useDraggablePanel(card: RefObject<HTMLElement | null>) {
  const [offset, setOffset] = useState({ x: 0, y: 0 })
  const handle = useHandleDrag(({ target }) => {
    // The measured edges include the present offset, so the limits also hold for a second drag.
    // The area is the nearest positioned ancestor, here the viewfinder.
    const own = card.current?.getBoundingClientRect()
    const area = card.current?.offsetParent?.getBoundingClientRect()
    // Refuses drags that begin on a button, so that the buttons in the bar keep their clicks.
    if (!own || !area || (target as Element).closest('button')) return undefined
    // Limits the movement, not the final offset. With the panel's right edge at 330 and the area's
    // at 390, a dx of 100 is cut to 60. As the result is added to the offset held by this closure,
    // dx and dy must count from the start of the drag.
    return ({ dx, dy }) =>
      setOffset({
        x: offset.x + between(area.left - own.left, dx, area.right - own.right),
        y: offset.y + between(area.top - own.top, dy, area.bottom - ROOM_FOR_CONTROLS - own.bottom),
      })
  })
  return { offset, handle }
}

export function FloatingPrompterPanel({ session, onEdit, ...props }: FloatingPrompterPanelProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const card = useRef<HTMLElement>(null)
  const { offset, handle } = useDraggablePanel(card)
  const [height, setHeight] = useState(TEXT_HEIGHT.first)
  // A height of 150 pulled down by 400 stops at 420, and pushed up by 100 it stops at 96. Only the
  // vertical movement counts.
  const resizeBy = (pixels: number) =>
    setHeight(between(TEXT_HEIGHT.min, height + pixels, TEXT_HEIGHT.max))
  const resizing = useHandleDrag(() => (pointer) => resizeBy(pointer.dy))
  // While rolling, the pencil, the placeholder and a tap on the text are all off, so the script
  // cannot be opened for editing in the middle of a part. Settings and hiding remain available.
  return (
    <section
      ref={card}
      aria-label={t('tools.script')}
      data-no-camera-gestures
      className="absolute top-[calc(env(safe-area-inset-top)+56px)] right-14 left-3 rounded-panel bg-black/55 backdrop-blur-xs"
      style={{ translate: `${offset.x}px ${offset.y}px` }}
    >
      <div {...handle} className="flex cursor-grab items-center p-1 active:cursor-grabbing">
        <CardButton aria-label={t('camera.prompter_settings')} onClick={props.onOpenSettings}>
          <SlidersHorizontalIcon />
        </CardButton>
        <span className="flex-1 truncate text-center text-caption text-white/70">
          {t('camera.prompter_hint')}
        </span>
        <CardButton
          aria-label={t('camera.prompter_edit')}
          disabled={session.isRolling}
          onClick={onEdit}
        >
          <PencilIcon />
        </CardButton>
        <CardButton aria-label={t('camera.prompter_hide')} onClick={props.onHide}>
          <XIcon />
        </CardButton>
      </div>
      <div className="overflow-hidden" style={{ height }}>
        {session.hasScript ? (
          <ScrollingPrompterText
            session={session}
            look={props.look}
            isPreviewing={props.isPreviewing}
            onTap={session.isRolling ? undefined : onEdit}
          />
        ) : (
          <button
            type="button"
            disabled={session.isRolling}
            className="focus-ring size-full cursor-pointer px-4 pb-6 text-headline-1 text-white/60"
            onClick={onEdit}
          >
            {t('camera.prompter_placeholder')}
          </button>
        )}
      </div>
      <div
        {...resizing}
        role="separator"
        aria-label={t('camera.prompter_resize')}
        className="absolute right-0 bottom-0 size-8 cursor-ns-resize p-2"
      >
        <div className="size-full rounded-br-field border-r-2 border-b-2 border-white/60" />
      </div>
    </section>
  )
}

/**
 * The spread comes last, so a caller can override any of these defaults.
 */
function CardButton(props: IconButtonProps) {
  return <IconButton size="sm" variant="ghost" intent="overlay" shape="pill" {...props} />
}
