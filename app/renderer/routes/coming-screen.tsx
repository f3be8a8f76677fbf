import { Clapperboard, type LucideIcon, SquareStack } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Icon } from '../design-system/index.ts'
import { AppPageLayout } from '../shell/page/index.ts'

const SCREENS = { collection: SquareStack, results: Clapperboard } satisfies Record<
  string,
  LucideIcon
>

export type ComingScreen = keyof typeof SCREENS

/** Says what a page will hold for as long as its own screen is not there. */
export function comingScreenOf(screen: ComingScreen) {
  const Drawing = SCREENS[screen]
  return function ComingScreenRoute() {
    const { t } = useTranslation('common')
    return (
      <AppPageLayout fillContent>
        <section className="mx-auto flex h-full max-w-md justify-center flex-col items-center gap-3 text-center">
          <span className="mb-2 grid size-16 place-items-center rounded-full bg-main-container text-on-main-container">
            <Icon size="lg">
              <Drawing />
            </Icon>
          </span>
          <h1 className="text-headline-1 text-balance">{t(`coming.${screen}.title`)}</h1>
          <p className="text-body-1 text-balance text-on-surface-muted">
            {t(`coming.${screen}.description`)}
          </p>
          <p className="mt-2 rounded-full bg-neutral-container px-3 py-1 text-caption font-semibold text-on-surface-muted">
            {t('coming.label')}
          </p>
        </section>
      </AppPageLayout>
    )
  }
}
