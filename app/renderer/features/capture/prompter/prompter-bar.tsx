/*
 * Draws the controls under the prompter text: speed, rewind, play, forward and font size. Values
 * come from the parent and go back through callbacks; the only state kept here is whether a button
 * is held and whether the speed slider is open. The hold buttons move the shared text area
 * themselves, with a scroll loop of their own, and first ask the parent to stop the steady one.
 */
import {
  FastForwardIcon,
  GaugeIcon,
  PauseIcon,
  PlayIcon,
  RabbitIcon,
  RewindIcon,
  TurtleIcon,
} from 'lucide-react'
import { type ComponentProps, type RefObject, useEffect, useRef, useState } from 'react'

import { cn, Slider, SliderThumb, SliderTrack } from '../../../design-system/index.ts'
import {
  prompterScrollSpeed,
  type ScrollDirection,
  SPEED_RANGE,
  useSteadyScroll,
} from './prompter-scrolling.ts'

/**
 * Pixels. The start value lies a whole number of steps from both ends, six down and four up, so
 * the buttons reach each end exactly and are disabled there.
 */
export const FONT_RANGE = { min: 12, max: 32, step: 2, initial: 24 }

/**
 * A press let go before this time is a tap; a longer one scrolls until it ends.
 */
const HOLD_DELAY_MS = 45
/** A tap moves the text as far as this much scrolling would. */
const TAP_SECONDS = 0.22

export type PrompterLabels = Record<
  | 'close'
  | 'placeholder'
  | 'speed'
  | 'rewind'
  | 'forward'
  | 'play'
  | 'pause'
  | 'fontSmaller'
  | 'fontLarger',
  string
>

type PrompterBarProps = {
  labels: PrompterLabels
  area: RefObject<HTMLElement | null>
  isScrolling: boolean
  onScrollingChange: (isScrolling: boolean) => void
  speed: number
  onSpeedChange: (speed: number) => void
  fontSize: number
  onFontSizeChange: (size: number) => void
}

export function PrompterBar(props: PrompterBarProps) {
  const { labels, isScrolling, fontSize, onFontSizeChange } = props
  return (
    <div className="grid h-10.5 shrink-0 grid-cols-[1fr_auto_1fr] items-center border-t border-white/10 px-2">
      <SpeedControl {...props} />
      <div className="flex items-center gap-1">
        <HoldButton {...props} direction={-1} />
        <PrompterButton
          label={isScrolling ? labels.pause : labels.play}
          className="bg-white text-black enabled:hover:bg-white/85 enabled:hover:text-black"
          onClick={() => props.onScrollingChange(!isScrolling)}
        >
          {isScrolling ? <PauseIcon fill="currentColor" /> : <PlayIcon fill="currentColor" />}
        </PrompterButton>
        <HoldButton {...props} direction={1} />
      </div>
      <div className="flex justify-end font-bold">
        <PrompterButton
          label={labels.fontSmaller}
          className="text-small"
          disabled={fontSize <= FONT_RANGE.min}
          onClick={() => onFontSizeChange(fontSize - FONT_RANGE.step)}
        >
          A
        </PrompterButton>
        <PrompterButton
          label={labels.fontLarger}
          className="text-body-1"
          disabled={fontSize >= FONT_RANGE.max}
          onClick={() => onFontSizeChange(fontSize + FONT_RANGE.step)}
        >
          A
        </PrompterButton>
      </div>
    </div>
  )
}

/**
 * The remaining props are spread last, so a caller's own `type` or `title` would replace the one
 * set here.
 */
export function PrompterButton({
  label,
  className,
  ...rest
}: ComponentProps<'button'> & { label: string }) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      className={cn(
        'focus-ring grid size-7.5 place-items-center rounded-full text-white/80 transition-colors enabled:hover:bg-white/12 enabled:hover:text-white disabled:opacity-dim-3 [&_svg]:size-3.5',
        className,
      )}
      {...rest}
    />
  )
}

function HoldButton(props: PrompterBarProps & { direction: ScrollDirection }) {
  const { area, direction, speed, labels } = props
  const [isHeld, setHeld] = useState(false)
  const timer = useRef<number>(undefined)
  useSteadyScroll(area, isHeld ? direction : undefined, speed)
  // A button that unmounts while pressed must not start holding afterwards.
  useEffect(() => () => clearTimeout(timer.current), [])

  // At speed 3 the text runs at about 23.3 pixels per second, so a tap moves it 5 pixels; at speed
  // 10, with 70 per second, it moves 15.
  function nudge(): void {
    props.onScrollingChange(false)
    area.current?.scrollBy(0, direction * Math.round(prompterScrollSpeed(speed) * TAP_SECONDS))
  }

  function release(): void {
    // The timer's number is kept after it has fired, so it marks a press in progress. A release
    // without a press, or a second one, ends here and cannot nudge.
    if (timer.current === undefined) return
    clearTimeout(timer.current)
    timer.current = undefined
    // The delay had not run out, so the press was a tap and nothing has scrolled yet.
    if (!isHeld) nudge()
    setHeld(false)
  }

  return (
    <PrompterButton
      label={direction < 0 ? labels.rewind : labels.forward}
      className="touch-none"
      onPointerDown={(event) => {
        event.preventDefault()
        // Otherwise the steady scroll and this button would both move the same area.
        props.onScrollingChange(false)
        clearTimeout(timer.current)
        timer.current = window.setTimeout(() => setHeld(true), HOLD_DELAY_MS)
        // The release then reaches this button even when the pointer has slid off it, so the
        // scrolling cannot stay stuck on.
        event.currentTarget.setPointerCapture(event.pointerId)
      }}
      onPointerUp={release}
      onPointerCancel={release}
      // Only a key clicks without pressing.
      onClick={(event) => event.detail === 0 && nudge()}
    >
      {direction < 0 ? <RewindIcon fill="currentColor" /> : <FastForwardIcon fill="currentColor" />}
    </PrompterButton>
  )
}

/**
 * Shows a button that turns into a slider in the same place, and back again on a press anywhere
 * outside it.
 */
function SpeedControl({ labels, speed, onSpeedChange }: PrompterBarProps) {
  const [isShown, setShown] = useState(false)
  const pill = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!isShown) return
    // The button that was pressed is gone by now, so the focus moves to the slider, where arrow
    // keys work at once.
    pill.current?.querySelector('input')?.focus()
    const closeOutside = ({ target }: PointerEvent) => {
      if (!pill.current?.contains(target as Node)) setShown(false)
    }
    // Listening in the capture phase notices the press even where an element further down stops
    // the event.
    document.addEventListener('pointerdown', closeOutside, true)
    return () => document.removeEventListener('pointerdown', closeOutside, true)
  }, [isShown])

  if (!isShown) {
    return (
      <PrompterButton
        label={labels.speed}
        className="[&_svg]:size-4"
        onClick={() => setShown(true)}
      >
        <GaugeIcon />
      </PrompterButton>
    )
  }
  return (
    <div
      ref={pill}
      className="flex h-7.5 max-w-36 items-center gap-2.5 rounded-full bg-white/12 px-2.5 [&>svg]:size-3.5 [&>svg]:shrink-0"
    >
      <TurtleIcon />
      <Slider
        aria-label={labels.speed}
        min={SPEED_RANGE.min}
        max={SPEED_RANGE.max}
        step={1}
        shape="rounded"
        value={[speed]}
        onValueChange={([next = speed]) => onSpeedChange(next)}
      >
        <SliderTrack style={{ background: 'rgb(255 255 255 / 25%)' }} />
        <SliderThumb />
      </Slider>
      <RabbitIcon />
    </div>
  )
}
