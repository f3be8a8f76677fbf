/*
 * Connects the floating teleprompter to the session: script, scrolling and open state live in the
 * store, and edits go back through the session. Only the position is kept here, measured from the
 * canvas when the prompter opens.
 */
import { type RefObject, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  FloatingTeleprompter,
  PROMPTER_WIDTH,
  type PrompterPosition,
} from '../../../features/capture/index.ts'
import { useVoiceOverSession, useVoiceOverState } from '../session/index.ts'

const GAP = 24
const MARGIN = 16

function positionBeside(canvas: HTMLElement): PrompterPosition {
  const { left, right, top } = canvas.getBoundingClientRect()
  // In a window of 1300 px, a canvas that ends at 900 leaves room for a prompter of 360 px, as 900
  // + 24 + 360 + 16 = 1300. Failing that it goes to the left, but no closer to the edge than the
  // margin.
  const fitsRight = right + GAP + PROMPTER_WIDTH + MARGIN <= window.innerWidth
  return {
    x: fitsRight ? right + GAP : Math.max(MARGIN, left - GAP - PROMPTER_WIDTH),
    y: Math.max(MARGIN, top),
  }
}

export function VoiceOverPrompter({ canvas }: { canvas: RefObject<HTMLElement | null> }) {
  const { t } = useTranslation('editor', { keyPrefix: 'voice_over_panel.prompter' })
  const session = useVoiceOverSession()
  const isOpen = useVoiceOverState(session, (state) => state.prompterOpen)
  const isScrolling = useVoiceOverState(session, (state) => state.prompterScrolling)
  const script = useVoiceOverState(session, (state) => state.script)
  const [position, setPosition] = useState<PrompterPosition>()
  useEffect(() => {
    // Listens only while closed, so that typing or scrolling in an open prompter does not measure
    // again. The returned function ends the subscription when it opens.
    if (isOpen) return
    return session.subscribe(() => {
      if (session.getState().prompterOpen && canvas.current)
        setPosition(positionBeside(canvas.current))
    })
  }, [isOpen, session, canvas])

  return (
    <FloatingTeleprompter
      open={isOpen}
      onClose={() => session.setPrompterOpen(false)}
      text={script}
      onTextChange={session.setScript}
      isScrolling={isScrolling}
      onScrollingChange={session.setPrompterScrolling}
      initialPosition={position}
      labels={{
        close: t('close'),
        placeholder: t('placeholder'),
        speed: t('speed'),
        rewind: t('rewind'),
        forward: t('forward'),
        play: t('play'),
        pause: t('pause'),
        fontSmaller: t('font_smaller'),
        fontLarger: t('font_larger'),
      }}
    />
  )
}
