/*
 * Shows how far an upload has come, with a way back to the previous history entry. The one title
 * serves as both the heading and the accessible name of the bar.
 */
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import { Button, ProgressBar } from '../../../design-system/index.ts'

/** Before the editor: nobody could place in an open one what is still on its way. */
export function ArrivalScreen({ progress }: { progress: number | null }) {
  // The first namespace is the default, so only the key from common needs its prefix.
  const { t } = useTranslation(['editor', 'common'])
  const navigate = useNavigate()
  const title = t('export_form.render.uploading')
  // Progress is a fraction of 1: 0.4 stands for 40 percent.
  return (
    <main className="grid min-h-dvh place-items-center bg-background p-6">
      <div className="flex w-full max-w-sm flex-col items-center gap-6 text-center">
        <div role="status" className="flex flex-col gap-2">
          <h1 className="text-headline-2 text-balance">{title}</h1>
          <p className="text-body-2 text-on-surface-muted">{t('loading.arriving')}</p>
        </div>
        <ProgressBar aria-label={title} value={progress} max={1} />
        <Button variant="tinted" intent="basic" onClick={() => void navigate(-1)}>
          {t('common:navigation.back')}
        </Button>
      </div>
    </main>
  )
}
