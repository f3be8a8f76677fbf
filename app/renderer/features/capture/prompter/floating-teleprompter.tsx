/*
 * Shows a draggable window with an editable script that scrolls by itself. Speed, font size and
 * place live here, while the text belongs to the parent and the scrolling flag may belong to
 * either. The bar below changes these values, and the scroll hook moves the textarea through the
 * shared ref.
 */
import { GripHorizontalIcon, XIcon } from 'lucide-react'
import { useRef, useState } from 'react'

import { FONT_RANGE, PrompterBar, PrompterButton, type PrompterLabels } from './prompter-bar.tsx'
import { SPEED_RANGE, useSteadyScroll } from './prompter-scrolling.ts'
import {
  PROMPTER_HEIGHT,
  PROMPTER_WIDTH,
  type PrompterPosition,
  usePrompterPosition,
} from './use-prompter-position.ts'

/**
 * Lines already read fade as they move up: full strength from 80px down, 40% at 40px, nothing at
 * the top edge.
 */
const READ_LINES_FADE = 'linear-gradient(transparent, rgb(0 0 0 / 40%) 40px, black 80px)'

type FloatingTeleprompterProps = {
  open: boolean
  onClose: () => void
  text: string
  onTextChange: (text: string) => void
  labels: PrompterLabels
  /** Without it the window keeps a flag of its own. */
  isScrolling?: boolean
  onScrollingChange?: (isScrolling: boolean) => void
  initialPosition?: PrompterPosition
}

export function FloatingTeleprompter(props: FloatingTeleprompterProps) {
  const { open, text, labels } = props
  const area = useRef<HTMLTextAreaElement>(null)
  const [speed, setSpeed] = useState(SPEED_RANGE.initial)
  const [fontSize, setFontSize] = useState(FONT_RANGE.initial)
  const [isScrollingAlone, setScrollingAlone] = useState(false)
  const { position, grip } = usePrompterPosition(props.initialPosition)
  const hasText = text.trim() !== ''
  // A closed window or blank text holds the scrolling back even while the parent's flag is true.
  const isScrolling = open && hasText && (props.isScrolling ?? isScrollingAlone)
  // Clears the own flag during render, so that reopening, or typing into an emptied window, does
  // not set the text moving again. The condition is false once the flag is cleared, so this cannot
  // loop.
  if (isScrollingAlone && !(open && hasText)) setScrollingAlone(false)
  useSteadyScroll(area, isScrolling ? 1 : undefined, speed)

  function setScrolling(next: boolean): void {
    // Only starting needs text. A stop always passes, and is reported even when nothing was
    // moving.
    if (next && !hasText) return
    // With a flag from the parent, nothing changes here until the parent answers the callback with
    // a new value.
    if (props.isScrolling === undefined) setScrollingAlone(next)
    props.onScrollingChange?.(next)
  }

  // Must stay below the hooks, which have to run on every render. Speed, font size and a dragged
  // place thus outlast closing while the component stays mounted.
  if (!open) return null
  // The reader's own wheel or finger pauses the text. It hangs on those events and not on
  // `scroll`, which the automatic scrolling fires as well.
  const takeOver = () => isScrolling && setScrolling(false)
  return (
    <div
      className="fixed z-sticky flex flex-col overflow-clip rounded-panel bg-black/85 text-white shadow-large ring-1 ring-white/15 backdrop-blur-sm"
      style={{ left: position.x, top: position.y, width: PROMPTER_WIDTH, height: PROMPTER_HEIGHT }}
    >
      <div
        data-prompter-grip=""
        className="grid h-8 shrink-0 cursor-grab touch-none place-items-center text-white/45 active:cursor-grabbing"
        {...grip}
      >
        <GripHorizontalIcon className="size-4" />
      </div>
      <PrompterButton
        label={labels.close}
        className="absolute top-1 right-1"
        onClick={props.onClose}
      >
        <XIcon />
      </PrompterButton>
      <div className="relative h-54.5">
        <textarea
          ref={area}
          aria-label={labels.placeholder}
          placeholder={labels.placeholder}
          spellCheck={false}
          className="block size-full resize-none bg-transparent px-7 pt-20 pb-26.5 font-bold outline-none [scrollbar-width:none] placeholder:text-white/45"
          style={{
            fontSize,
            lineHeight: `${Math.round((fontSize * 4) / 3)}px`,
            maskImage: READ_LINES_FADE,
          }}
          value={text}
          onChange={(event) => props.onTextChange(event.target.value)}
          onWheel={takeOver}
          onTouchMove={takeOver}
        />
        <div className="pointer-events-none absolute inset-x-0 top-20 flex -translate-y-1/2 items-center">
          <span className="h-3 w-3.5 bg-[#fbbf24] [clip-path:polygon(0_0,55%_0,100%_50%,55%_100%,0_100%)]" />
          <span className="h-px flex-1 bg-white/20" />
        </div>
      </div>
      <PrompterBar
        labels={labels}
        area={area}
        isScrolling={isScrolling}
        onScrollingChange={setScrolling}
        speed={speed}
        onSpeedChange={setSpeed}
        fontSize={fontSize}
        onFontSizeChange={setFontSize}
      />
    </div>
  )
}
