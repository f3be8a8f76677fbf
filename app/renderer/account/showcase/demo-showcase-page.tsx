/*
 * Shows one demo as a full page, between a back bar and a footer that invites the visitor to do
 * the same. The route's loader supplies demoId, and what demoOf finds for it decides the rest. A
 * demo leads to its clips; without one, the edit demo is shown with the matching title and last
 * step.
 */
import { useTranslation } from 'react-i18next'
import { Link, useLoaderData, useNavigate } from 'react-router'

import { Button } from '../../design-system/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { AppPageLayout } from '../../shell/page/index.ts'
import { type DemoId, demoOf } from '../demos/index.ts'
import { PageBackBar } from '../settings-kit/index.ts'
import { ClipsDemo } from './clips-demo.tsx'
import { EditDemo } from './edit-demo.tsx'

export function DemoShowcasePage() {
  const { t } = useTranslation()
  const { demoId } = useLoaderData<{ demoId: DemoId }>()
  const navigate = useNavigate()
  const demo = demoOf(demoId)
  // The key mounts the content anew for another demo, so the playing clip and the scroll position
  // start over. The scrolling area has to be a size container, because ClipsDemo works out its
  // width from cqh, a share of this area's height. The empty block at the end leaves room for
  // toasts.
  return (
    <AppPageLayout fillContent isEdgeToEdge showMobileHeader={false} hideBottomBar>
      <div className="flex h-full flex-col">
        <PageBackBar
          title={t(demo?.label ?? 'workspace:demos.items.edit')}
          backLabel={t('workspace:demos.back')}
          onBack={() => void navigate(-1)}
        />
        <div key={demoId} className="min-h-0 flex-1 overflow-y-auto [container-type:size]">
          <div className="flex min-h-full px-4 pb-4">
            {demo ? <ClipsDemo demo={demo} /> : <EditDemo />}
          </div>
          <div aria-hidden className="h-(--toast-room)" />
        </div>
        <DemoFooter lastStep={demo ? 'get_clips' : 'get_edit'} />
      </div>
    </AppPageLayout>
  )
}

/**
 * Both kinds of demo share the first two steps, so only the third is passed in.
 */
function DemoFooter({ lastStep }: { lastStep: 'get_clips' | 'get_edit' }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'demos' })
  const { home } = useAppPaths()
  // Each step's name serves as its key and as part of its translation key. Places count from 0, so
  // the numbers shown run from 1 to 3.
  return (
    <footer className="toasts-above flex items-center justify-between gap-4 border-t border-outline bg-surface px-4 py-3">
      <div className="min-w-0">
        <p className="text-body-2 font-semibold">{t('dialog.do_the_same')}</p>
        <ol className="mt-1 flex flex-wrap gap-x-3 text-caption text-on-surface-muted max-md:hidden">
          {(['bring', 'ask', lastStep] as const).map((step, place) => (
            <li key={step} className="flex items-center gap-1.5">
              <span className="grid size-4.5 place-items-center rounded-full bg-main-container text-small font-semibold text-on-main-container">
                {place + 1}
              </span>
              {t(`steps.${step}`)}
            </li>
          ))}
        </ol>
      </div>
      <Button asChild>
        <Link to={home}>{t('page.cta')}</Link>
      </Button>
    </footer>
  )
}
