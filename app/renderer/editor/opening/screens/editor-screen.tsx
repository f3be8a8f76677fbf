/*
 * Lays a loading veil over whatever the editor renders and fades it out once the caller says so.
 * The veil stays mounted when hidden, so the fade can play and the veil can return. Its mark is
 * two outlines traced by a dash, which runs only while the veil is visible.
 */
import { type ReactNode, useEffect, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'

const LAP_MS = 3_400
const MARK_OUTLINES = [
  'M16 38a22 22 0 0 1 44 0v110a22 22 0 0 1-44 0Z',
  'M155 21a22 22 0 0 1 28 34L137 93l46 38a22 22 0 0 1-28 34L88 110a22 22 0 0 1 0-34Z',
]
const GRADIENT_STOPS = [
  ['0%', '#BDBEFF'],
  ['33%', '#D750AD'],
  ['66%', '#FF3E86'],
  ['100%', '#FFAA93'],
] as const

type EditorScreenProps = { overlayVisible?: boolean; children?: ReactNode }

/** The whole window, veiled for as long as the editor is on its way. */
export function EditorScreen({ overlayVisible = true, children }: EditorScreenProps) {
  const { t } = useTranslation('editor')
  return (
    <div className="relative isolate min-h-dvh bg-background">
      <div className="isolate">{children}</div>
      <EditorLoadingOverlay visible={overlayVisible} title={t('loading.project_structure')} />
    </div>
  )
}

function EditorLoadingOverlay({ visible, title }: { visible: boolean; title: string }) {
  // Visibility is part of the transition, so the veil stays visible until the fade has ended.
  return (
    <div
      aria-hidden={!visible}
      className={cn(
        'absolute inset-0 flex flex-col items-center justify-center gap-7 bg-background/85 transition-[opacity,visibility] duration-700',
        !visible && 'pointer-events-none invisible opacity-0',
      )}
    >
      <TracedMark isRunning={visible} />
      <p
        role="status"
        className="text-caption tracking-[0.18em] whitespace-nowrap text-on-surface-muted uppercase"
      >
        {title}
      </p>
    </div>
  )
}

function TracedMark({ isRunning }: { isRunning: boolean }) {
  // Ids are global to the page, so each mark needs its own for its gradient and its filter.
  const id = useId()
  const strokes = useRef<SVGGElement>(null)
  const lap = useRef<Animation>(null)
  // Must stay above the effect that follows: effects run in order, and that one needs lap.current
  // to be filled.
  useEffect(() => {
    // With pathLength 1, the dash of 0.7 and the gap of 0.3 make one full period, so an offset
    // from 0 to -1 ends where it began and the loop shows no seam.
    const turning = strokes.current!.animate(
      { strokeDashoffset: [0, -1] },
      { duration: LAP_MS, iterations: Infinity },
    )
    lap.current = turning
    // One that is only paused would keep the whole screen in memory.
    return () => turning.cancel()
  }, [])
  useEffect(() => {
    // On the page's own clock, so that the dash runs on when one loading screen follows another.
    if (isRunning) lap.current!.startTime = 0
    else lap.current!.pause()
  }, [isRunning])

  // Drawn twice below: wide and blurred as the glow, thin as the line itself.
  const outlines = MARK_OUTLINES.map((d) => <path key={d} d={d} pathLength={1} />)
  return (
    <svg aria-hidden width="120" height="107" viewBox="0 0 208 186" className="overflow-visible">
      <linearGradient id={`${id}-ink`} gradientUnits="userSpaceOnUse" x1="0" x2="208">
        {GRADIENT_STOPS.map(([offset, color]) => (
          <stop key={offset} offset={offset} stopColor={color} />
        ))}
      </linearGradient>
      <filter id={`${id}-glow`} x="-25%" y="-25%" width="150%" height="150%">
        <feGaussianBlur stdDeviation="9" />
      </filter>
      <g
        ref={strokes}
        fill="none"
        stroke={`url(#${id}-ink)`}
        strokeLinecap="round"
        strokeDasharray="0.7 0.3"
      >
        <g strokeWidth="12" opacity="0.7" filter={`url(#${id}-glow)`}>
          {outlines}
        </g>
        <g strokeWidth="3">{outlines}</g>
      </g>
    </svg>
  )
}
