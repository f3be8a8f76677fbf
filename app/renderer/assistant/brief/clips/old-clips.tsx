/*
 * Draws a labelled checkbox for keeping the old versions. It has no state of its own: the tick is
 * read from the brief, and a click hands a new brief to onChange.
 */
import { useTranslation } from 'react-i18next'

import { Checkbox, cn } from '../../../design-system/index.ts'
import { type AgentBrief, keepsOldClips, withOldClips } from '../../../foundation/api/index.ts'

type OldClipsProps = {
  original: AgentBrief
  brief: AgentBrief
  className?: string
  onChange: (brief: AgentBrief) => void
}

/** Whether the clips that a plan changes stay as they are beside their new versions. */
export function OldClips({ original, brief, className, onChange }: OldClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  // A set, so that a project counts once even if several entries change it. Its size chooses the
  // wording, and at 0 the checkbox is disabled. The brief must have clips.
  const changed = new Set(
    brief.clips!.flatMap(({ projectId, becomes }) => (becomes === 'changed' ? projectId : [])),
  )
  return (
    <label
      className={cn(
        'flex w-fit cursor-pointer items-center gap-2.5 text-body-2 has-data-disabled:cursor-not-allowed',
        className,
      )}
    >
      <Checkbox
        checked={keepsOldClips(brief) ?? false}
        disabled={changed.size === 0}
        onCheckedChange={(areKept) => onChange(withOldClips(brief, areKept, original))}
      />
      {t('keep_old', { count: changed.size })}
    </label>
  )
}
