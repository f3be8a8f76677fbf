/*
 * Provides the frame of a demo and the card that presents its source video. DemoSection puts a
 * heading above whatever children it is given. DemoSourceCard stands on its own and links to the
 * source in a new tab when it has an address.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, formatDurationLabel } from '../../design-system/index.ts'

export type DemoSectionProps = {
  icon: ReactNode
  title: string
  /**
   * Not shown in narrow windows, so it should hold nothing that is needed there.
   */
  aside: string
  /**
   * Added to the frame's own classes; ClipsDemo limits its width this way.
   */
  className: string
  children: ReactNode
}

export function DemoSection({ icon, title, aside, className, children }: DemoSectionProps) {
  return (
    <section
      className={cn(
        'm-auto flex w-full flex-col gap-3 rounded-panel border border-outline bg-surface p-4',
        className,
      )}
    >
      <header className="flex items-center gap-2 text-body-2 [&_svg]:size-4 [&_svg]:text-on-surface-muted">
        {icon}
        <h2 className="flex-1 font-semibold">{title}</h2>
        <span className="text-caption text-on-surface-muted max-sm:hidden">{aside}</span>
      </header>
      {children}
    </section>
  )
}

export type DemoSourceCardProps = {
  title: string
  detail: string
  durationSeconds: number
  thumbnailUrl: string
  /**
   * When it is missing or empty, the card has no link and the title is plain text.
   */
  href?: string
  className?: string
}

export function DemoSourceCard({
  title,
  detail,
  durationSeconds,
  thumbnailUrl,
  href,
  className,
}: DemoSourceCardProps) {
  const { t } = useTranslation('workspace')
  // Shared by the thumbnail's link and the title's, so the two cannot differ. The rel value keeps
  // the opened page from getting a handle on this window and from being told where the visitor
  // came from.
  const link = href && { href, target: '_blank', rel: 'noopener noreferrer' }
  // The link over the thumbnail is for the pointer only. It is out of the tab order and hidden
  // from screen readers, because the title beside it already leads to the same place.
  return (
    <div className={cn('flex items-center gap-3 rounded-extra-large bg-wash/4 p-2', className)}>
      <div className="relative w-32 shrink-0 overflow-hidden rounded-large bg-wash/8">
        <img
          src={thumbnailUrl}
          alt=""
          width={320}
          height={180}
          loading="lazy"
          className="aspect-video object-cover object-[50%_30%]"
        />
        <span className="absolute right-1 bottom-1 rounded-medium bg-black/70 px-1.5 text-small text-white tabular-nums">
          {formatDurationLabel(durationSeconds)}
        </span>
        {link && <a {...link} aria-hidden tabIndex={-1} className="absolute inset-0" />}
      </div>
      <div className="min-w-0">
        <p className="text-caption text-on-surface-muted">{t('demos.source.eyebrow')}</p>
        <p title={title} className="line-clamp-2 text-body-2 font-semibold">
          {link ? (
            <a {...link} className="focus-ring hover:underline">
              {title}
            </a>
          ) : (
            title
          )}
        </p>
        <p className="truncate text-caption text-on-surface-muted">{detail}</p>
      </div>
    </div>
  )
}
