import { CheckIcon } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'

import { ProgressBar, Spinner } from '../../design-system/index.ts'
import { RENDER_WAIT_MESSAGES, type RenderView } from '../renders/index.ts'
import { StepHeading } from './step-heading.tsx'

const LOOP = 'M80 44C60 8 16 12 16 44s44 36 64 0 64-32 64 0-44 36-64 0Z'

export type PublishProcessingViewProps = {
  isScheduled: boolean
  platformName: string
  view: RenderView
}

export function PublishProcessingView({
  isScheduled,
  platformName,
  view,
}: PublishProcessingViewProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  return (
    <div className="flex flex-col gap-5 pt-4 pb-2">
      <ProcessingArcAnimation />
      <StepHeading
        title={t(isScheduled ? 'social_processing_scheduling' : 'social_processing_publishing')}
        description={t('social_processing_subtitle')}
      />
      <RenderStatusLine view={view} />
      <p className="text-center text-caption text-balance text-on-surface-muted">
        {t('social_processing_notice', { platform: platformName })}
      </p>
    </div>
  )
}

/** A failed render ends the wait and returns to the form, which says why. */
function RenderStatusLine({ view }: { view: RenderView }) {
  const { t, i18n } = useTranslation()
  if (view.kind === 'failed') return null
  const percent = 'progress' in view ? Math.round(view.progress * 100) : null
  const text = t(
    view.kind === 'ready' ? 'editor:export_form.render.ready' : RENDER_WAIT_MESSAGES[view.kind],
  )
  return (
    <div className="flex flex-col gap-2">
      <p className="flex items-center gap-2 text-body-2">
        {view.kind === 'ready' ? (
          <CheckIcon aria-hidden className="size-4 text-success" />
        ) : (
          <Spinner size="sm" />
        )}
        <span role="status" className="flex-1">
          {text}
        </span>
        {percent !== null && (
          <span className="text-on-surface-muted tabular-nums">
            {(percent / 100).toLocaleString(i18n.language, { style: 'percent' })}
          </span>
        )}
      </p>
      <ProgressBar value={percent} aria-label={text} />
    </div>
  )
}

function ProcessingArcAnimation() {
  const gradient = useId()
  return (
    <svg
      aria-hidden
      viewBox="0 0 160 88"
      className="mx-auto h-22"
      fill="none"
      strokeLinecap="round"
    >
      <linearGradient id={gradient}>
        <stop style={{ stopColor: 'var(--color-main)' }} />
        <stop offset="0.6" style={{ stopColor: 'var(--color-brand-pink)' }} />
        <stop offset="1" style={{ stopColor: 'var(--color-brand-orange)' }} />
      </linearGradient>
      <g stroke={`url(#${gradient})`} strokeDasharray="70 30">
        <animate
          attributeName="stroke-dashoffset"
          from="100"
          to="0"
          dur="3.4s"
          repeatCount="indefinite"
        />
        <path d={LOOP} pathLength={100} strokeWidth={10} className="opacity-40 blur-xs" />
        <path d={LOOP} pathLength={100} strokeWidth={3} />
      </g>
    </svg>
  )
}
