/*
 * Shows the script as text that scrolls by itself during a recording or a preview. The component
 * turns the look into a size class and a rate; the hook moves the scroller in a loop of animation
 * frames and returns touch handlers. These share `isTouched` with the loop, so that a finger on
 * the text holds the automatic scroll.
 */
import { type RefObject, useEffect, useRef } from 'react'

import { cn } from '../../../design-system/index.ts'
import type { ProposalRecorder } from '../../capture/index.ts'
import { PROMPTER_TEXT_STEPS, type PrompterLook } from './prompter-look.ts'

type ScrollingPrompterTextProps = {
  session: ProposalRecorder
  look: PrompterLook
  isPreviewing: boolean
  onTap?: () => void
}

type AutoScroll = { isRunning: boolean; isPreviewing: boolean; wpm: number; wordCount: number }

const WPM_AT_NORMAL_SPEED = 150

export function ScrollingPrompterText({ session, look, ...props }: ScrollingPrompterTextProps) {
  const beats = session.script.beats.filter(({ text }) => text.trim() !== '')
  const scroller = useRef<HTMLDivElement>(null)
  const touches = usePrompterAutoScroll(scroller, {
    isRunning: session.isRecording,
    isPreviewing: props.isPreviewing,
    wpm: WPM_AT_NORMAL_SPEED * look.speed,
    wordCount: session.take.words.length,
  })
  return (
    <div
      // Another text starts at its top.
      key={beats.map(({ text }) => text).join('\n')}
      ref={scroller}
      {...touches}
      className="h-full touch-pan-y [scrollbar-width:none] overflow-x-hidden overflow-y-auto overscroll-contain mask-b-from-80% px-4 pb-16"
      onClick={props.onTap}
    >
      <div
        className={cn(
          PROMPTER_TEXT_STEPS[look.textStep],
          'space-y-4 leading-snug font-bold wrap-break-word',
        )}
      >
        {beats.map(({ id, text }) => (
          <p key={id}>{text}</p>
        ))}
      </div>
    </div>
  )
}

function usePrompterAutoScroll(
  scroller: RefObject<HTMLElement | null>,
  { isRunning, isPreviewing, wpm, wordCount }: AutoScroll,
) {
  // A ref, so that a touch neither renders anew nor restarts the loop.
  const isTouched = useRef(false)

  useEffect(() => {
    const element = scroller.current
    if (!isPreviewing || !element) return
    // The place to which the text returns when the preview ends.
    const top = element.scrollTop
    return () => element.scrollTo({ top })
  }, [scroller, isPreviewing])

  useEffect(() => {
    const element = scroller.current
    // Without words the rate below would divide by zero.
    if (!(isRunning || isPreviewing) || !element || wordCount === 0) return
    // Kept apart from `scrollTop`, because one frame may advance less than a pixel and rounding
    // would swallow it.
    let top = element.scrollTop
    let previous: number | undefined
    let frame = requestAnimationFrame(function advance(now) {
      // The first frame has no predecessor and counts as no time.
      const minutes = (now - (previous ?? now)) / 60_000
      previous = now
      // The element rounds its position; a greater difference is the reader's own scrolling.
      if (isTouched.current || Math.abs(element.scrollTop - top) > 2) top = element.scrollTop
      if (!isTouched.current) {
        // Spreads the height evenly over the words: 3000 px for 300 words at 150 wpm make 1500 px
        // a minute, or 25 px a second.
        top += (element.firstElementChild!.clientHeight / wordCount) * wpm * minutes
        // A preview starts over at the end, while a recording stays at the bottom.
        if (isPreviewing && top >= element.scrollHeight - element.clientHeight) top = 0
        element.scrollTo({ top })
      }
      frame = requestAnimationFrame(advance)
    })
    return () => cancelAnimationFrame(frame)
  }, [scroller, isRunning, isPreviewing, wpm, wordCount])

  const release = () => void (isTouched.current = false)
  return {
    onTouchStart: () => void (isTouched.current = true),
    onTouchEnd: release,
    onTouchCancel: release,
  }
}
