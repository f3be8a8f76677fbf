/*
 * Shows the script over the camera picture as an editable text that can scroll by itself. The text
 * belongs to the host, so closing the teleprompter does not lose it, while the playing state ends
 * with the component. Playing stops by button, by the reader's own scrolling or at the end of the
 * text.
 */
import { PauseIcon, PlayIcon, XIcon } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { SPEED_RANGE, useSteadyScroll } from '../../features/capture/index.ts'
import { RecBadge, RoundButton } from './camera-parts.tsx'
import type { MobileRecording } from './use-mobile-recorder.ts'

type MobileTeleprompterProps = {
  rec: MobileRecording
  text: string
  onTextChange: (text: string) => void
  onClose: () => void
}

export function MobileTeleprompter({ rec, text, onTextChange, onClose }: MobileTeleprompterProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const area = useRef<HTMLTextAreaElement>(null)
  // The play button refuses to set this while the text is empty or holds nothing but white space.
  const [isPlaying, setPlaying] = useState(false)
  // Tied to wheel and touch, not to scroll events in general, because automatic scrolling raises
  // those as well and would stop itself.
  const stop = () => setPlaying(false)
  useSteadyScroll(area, isPlaying ? 1 : undefined, SPEED_RANGE.initial)
  return (
    <div className="absolute inset-x-0 top-0 flex h-75 flex-col bg-linear-to-b from-black/72 via-black/50 via-60% to-black/22">
      <textarea
        ref={area}
        aria-label={t('teleprompter')}
        placeholder={t('script_placeholder')}
        value={text}
        className="scrollbar-hidden mx-auto min-h-0 w-full max-w-xl flex-1 resize-none overscroll-contain px-6 pt-[calc(24px+env(safe-area-inset-top))] text-headline-1 leading-9 font-semibold outline-none placeholder:text-white/55"
        onChange={(event) => onTextChange(event.target.value)}
        onWheel={stop}
        onTouchMove={stop}
        onScroll={({ currentTarget: { scrollTop, clientHeight, scrollHeight } }) => {
          // The spare pixel allows for fractional positions: at 899.5 with a height of 300, the
          // sum 1199.5 would miss a full height of 1200.
          if (scrollTop + clientHeight >= scrollHeight - 1) stop()
        }}
      />
      <div className="flex items-center gap-2 px-4 py-3">
        <RecBadge rec={rec} />
        <RoundButton
          label={t(isPlaying ? 'pause_script' : 'play_script')}
          className="ml-auto [&_svg]:size-4 [&_svg]:fill-current"
          onClick={() => setPlaying(!isPlaying && text.trim() !== '')}
        >
          {isPlaying ? <PauseIcon /> : <PlayIcon />}
        </RoundButton>
        <RoundButton label={t('close_teleprompter')} onClick={onClose}>
          <XIcon />
        </RoundButton>
      </div>
    </div>
  )
}
