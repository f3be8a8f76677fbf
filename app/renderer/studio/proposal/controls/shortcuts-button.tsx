/*
 * Puts a keyboard button in the corner of the stage, with a legend of the shortcuts that opens
 * above it on hover or visible keyboard focus. CSS on the shared group does the opening, so there
 * is no open state and the button needs no click handler. The legend only describes the keys and
 * binds none of them, so a changed shortcut has to be changed here as well.
 */
import { KeyboardIcon } from 'lucide-react'
import { Fragment, useId } from 'react'
import { useTranslation } from 'react-i18next'

import { Kbd } from '../../../design-system/index.ts'

export function ShortcutsButton({ hasPrompter }: { hasPrompter: boolean }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record.shortcuts' })
  // Ties the legend to the button as its description. A screen reader can use it even while the
  // legend is not displayed, so the legend stays in the document instead of being mounted on
  // hover.
  const legendId = useId()
  return (
    // In a narrow stage it would lie on the picture, over the finish button.
    <div className="group absolute right-3 bottom-3 max-lg:hidden [@container(aspect-ratio<0.7)]:hidden">
      <div
        id={legendId}
        role="tooltip"
        className="absolute right-0 bottom-full mb-2 hidden w-76 group-hover:block group-has-focus-visible:block"
      >
        <ShortcutLegend hasPrompter={hasPrompter} />
      </div>
      <button
        type="button"
        aria-describedby={legendId}
        className="focus-ring flex h-8 items-center gap-1.5 rounded-full border border-outline bg-surface px-2 text-caption font-medium text-on-surface-muted hover:text-on-surface"
      >
        <KeyboardIcon className="size-4" />
        {/* Only where the stage leaves it room beside the picture. */}
        <span className="pr-1 [@container(aspect-ratio<1.08)]:sr-only">{t('label')}</span>
      </button>
    </div>
  )
}

function ShortcutLegend({ hasPrompter }: { hasPrompter: boolean }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record.shortcuts' })
  // The text of a row is also its React key, so no two rows may share a translation. Within a row
  // the keys must differ for the same reason.
  const recording = [
    { keys: [t('space')], text: t('record_pause') },
    { keys: ['R'], text: t('remove_last') },
  ]
  // These rows follow the recording ones and are left out without a prompter, where they would
  // have nothing to act on.
  const prompter = [
    { keys: ['H'], text: t('prompter') },
    { keys: ['↑', '↓'], text: t('speed') },
  ]
  return (
    <div className="rounded-extra-large border border-outline bg-surface-variant-2 p-4 shadow-medium">
      <p className="mb-3 text-body-2 font-semibold">{t('label')}</p>
      <dl className="grid grid-cols-[auto_1fr] items-center gap-x-3 gap-y-2 text-caption">
        {[...recording, ...(hasPrompter ? prompter : [])].map(({ keys, text }) => (
          <Fragment key={text}>
            <dt className="flex gap-1">
              {keys.map((key) => (
                <Kbd key={key} size="sm" variant="outline">
                  {key}
                </Kbd>
              ))}
            </dt>
            <dd>{text}</dd>
          </Fragment>
        ))}
      </dl>
    </div>
  )
}
