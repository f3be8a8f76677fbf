/*
 * Surrounds a media list with an area that accepts dropped files, and shows an invitation to
 * choose a file when there is no list. Refused files are reported here in a toast; accepted ones
 * are not dealt with in this component.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, FileDropArea, showToast } from '../../../design-system/index.ts'

/** Takes dropped files over its list; without a list it also opens the file picker. */
export function MediaDropArea({ children }: { children?: ReactNode }) {
  const { t } = useTranslation('editor')
  // All files refused together share one message, with their names joined, as in "a.txt, b.zip".
  const refuse = (files: readonly File[]) =>
    showToast({
      status: 'error',
      title: t('media_sidebar.refused_title', { names: files.map(({ name }) => name).join(', ') }),
      description: t('media_sidebar.refused_hint'),
    })
  // Clicking is disabled over a list, because a click on a tile would otherwise open the file
  // picker too. Only undefined counts as having no list; null does not. The link in the empty
  // state has no handler of its own and relies on the click reaching the area.
  return (
    <FileDropArea
      borderless
      disableClick={children !== undefined}
      title={t('media_sidebar.drag_and_drop')}
      className="grid grow grid-cols-1"
      onFileReject={refuse}
    >
      {children === undefined ? (
        <div className="flex flex-col items-center gap-3 py-6 text-center">
          <img src="/images/icons/upload-empty.webp" alt="" draggable={false} className="size-28" />
          <p className="text-body-2 text-on-surface-muted">
            <Button variant="link" size="sm">
              {t('media_sidebar.empty_select_file')}
            </Button>{' '}
            {t('media_sidebar.empty_drop_hint')}
          </p>
        </div>
      ) : (
        <div className="grow">{children}</div>
      )}
    </FileDropArea>
  )
}
