/*
 * Draws the heading of a settings page, with an optional description below it.
 */
import { cn } from '../../design-system/index.ts'

export type SettingsPageProps = {
  /** On phones the back bar shows the title. */
  isTitleInTopBar?: boolean
}

export type SettingsSectionHeaderProps = SettingsPageProps & { title: string; description?: string }

export function SettingsSectionHeader({
  title,
  description,
  isTitleInTopBar = false,
}: SettingsSectionHeaderProps) {
  // Where the back bar shows the title, phones keep it for screen readers only. Without a
  // description the whole header is hidden that way and takes up no room.
  return (
    <header
      className={cn('flex flex-col gap-1', isTitleInTopBar && !description && 'max-md:sr-only')}
    >
      <h2 className={cn('text-headline-2 font-semibold', isTitleInTopBar && 'max-md:sr-only')}>
        {title}
      </h2>
      {description && <p className="text-body-2 text-on-surface-muted">{description}</p>}
    </header>
  )
}
