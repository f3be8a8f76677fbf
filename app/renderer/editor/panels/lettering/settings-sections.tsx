/*
 * Presentational pieces from which text settings and toolbars are put together. They keep no
 * state; what a click does comes from the caller's handlers.
 */
import { AlignCenterIcon, AlignLeftIcon, AlignRightIcon, RotateCcwIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, type ButtonProps, cn } from '../../../design-system/index.ts'
import { ToolbarToggleButton } from '../../inspector/index.ts'

/**
 * Ready elements, not components, so the result of a lookup by alignment can be rendered as it
 * stands.
 */
export const ALIGNMENT_ICONS = {
  left: <AlignLeftIcon />,
  center: <AlignCenterIcon />,
  right: <AlignRightIcon />,
}

function PanelDivider() {
  return <hr className="border-outline" />
}

type SettingsSectionProps = { title: string; onReset?: () => void; children: ReactNode }

export function SettingsSection({ title, onReset, children }: SettingsSectionProps) {
  const { t } = useTranslation('editor')
  // Each section draws its own divider, and the `first-child` rule hides it for the section that
  // comes first in its parent: three sections in a row show two lines. The rule matches a direct
  // `hr` child, so wrapping the divider would bring the first line back. The title row's minimum
  // height equals the height of the reset button, so it does not shrink when `onReset` is absent.
  return (
    <section aria-label={title} className="flex flex-col gap-3 [&:first-child>hr]:hidden">
      <PanelDivider />
      <div className="flex min-h-6 items-center justify-between gap-2">
        <h3 className="text-body-2 font-semibold">{title}</h3>
        {onReset && (
          <Button
            variant="ghost"
            intent="neutral"
            size="sm"
            className="-mr-1.5 h-6 shrink-0 cursor-pointer gap-1 rounded-medium px-1.5 text-caption font-medium text-on-surface-muted [&_svg]:size-3"
            onClick={onReset}
          >
            <RotateCcwIcon />
            {t('captions_panel.text_settings.reset_section')}
          </Button>
        )}
      </div>
      {children}
    </section>
  )
}

type ToolbarIconButtonProps = ButtonProps & { active?: boolean; ariaLabel: string }

/** Without `active` it is an action and has no pressed state. */
export function ToolbarIconButton({
  active,
  ariaLabel,
  className,
  ...rest
}: ToolbarIconButtonProps) {
  // `rest` comes last, so a caller's own `title` wins over the one taken from `ariaLabel`;
  // `className` is pulled out beforehand and merged instead.
  return (
    <ToolbarToggleButton
      isSelected={active}
      aria-pressed={active}
      aria-label={ariaLabel}
      title={ariaLabel}
      className={cn('size-8', className)}
      {...rest}
    />
  )
}
