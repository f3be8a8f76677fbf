/*
 * Joins the calendar's address, data and views. useCalendarPlace turns the query string into a
 * month and a day, usePublicationsAround loads the posts for that month, and the page groups them
 * by day key for whichever view fits the screen. Presses on days and months go back through
 * useCalendarPlace into the address, from which the next render takes them. The dialog has its own
 * state in useOpenedPublication, filled by a pressed chip or by the publication parameter.
 */
import { startTransition, useMemo, useOptimistic, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { createSearchParams, useNavigate, useSearchParams } from 'react-router'

import { AlertBanner, Button, keepFocusWithin, useIsPhone } from '../../design-system/index.ts'
import { AppPageLayout } from '../../shell/page/index.ts'
import { PublicationDialog, ScheduledPublicationList } from '../details/index.ts'
import { dayKeyOf, type LoadedPublication, monthKeyOf } from '../publications/index.ts'
import { isSameMonth, selectedDayOf, shownMonthOf } from './month-grid.ts'
import { PhoneMonthView } from './phone-month-view.tsx'
import { usePublicationsAround } from './use-publications-around.ts'
import { WideMonthView } from './wide-month-view.tsx'

export function CalendarPage() {
  const { t } = useTranslation()
  const isPhone = useIsPhone()
  // The wide view takes no selected day, so it is split off here and the rest can be spread into
  // both views.
  const { selectedDay, ...place } = useCalendarPlace()
  // This month may be ahead of the address, so loading starts without waiting for the navigation.
  const { publications, isLoading, isError, retry } = usePublicationsAround(place.month)
  // Days without posts get no entry: readers need a fallback for get, and has answers whether a
  // day has posts.
  const publicationsByDay = useMemo(
    () => Map.groupBy(publications, ({ scheduleAt }) => dayKeyOf(new Date(scheduleAt))),
    [publications],
  )
  const details = useOpenedPublication(publications)
  const view = { ...place, publicationsByDay }
  const title = t('common:seo.calendar.title')
  return (
    <AppPageLayout
      fillContent={!isPhone}
      isEdgeToEdge={!isPhone}
      mobileHeaderTitle={title}
      alwaysShowMobileTitle
    >
      {/* The column of the projects, so that nothing moves sideways between the two pages. */}
      <div className="md:h-full md:overflow-hidden md:[scrollbar-gutter:stable]">
        <div
          ref={keepFocusWithin}
          className="mx-auto flex h-full max-w-6xl flex-col gap-4 md:p-6 md:pb-[calc(var(--toast-room,-0.75rem)+2.25rem)] lg:px-10"
        >
          <h1 className="text-headline-1 font-semibold max-lg:sr-only lg:leading-9">{title}</h1>
          {isError && (
            <AlertBanner intent="danger">
              {t('calendar:loadFailed')}{' '}
              <Button variant="link" size="sm" onClick={retry}>
                {t('calendar:retry')}
              </Button>
            </AlertBanner>
          )}
          {isPhone ? (
            <PhoneMonthView {...view} selectedDay={selectedDay} />
          ) : (
            <WideMonthView {...view} onOpen={details.open} />
          )}
          <ScheduledPublicationList
            isHidden={!isPhone}
            events={(selectedDay && publicationsByDay.get(dayKeyOf(selectedDay))) ?? []}
            isLoading={isLoading}
          />
        </div>
      </div>
      {details.publication && (
        <PublicationDialog
          open={details.isOpen}
          onOpenChange={details.close}
          event={details.publication}
        />
      )}
    </AppPageLayout>
  )
}

/**
 * The month and the day live in the address, for links; Back leads through the months alone. A new
 * month shows before the address has it, so that the next press counts from there.
 */
function useCalendarPlace() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  // Kept for the life of the page, so that renders and both views compare with the same day.
  const [today] = useState(() => new Date())
  // The optimistic month lasts while the transition below runs; afterwards the value read from the
  // address counts again.
  const [month, showMonth] = useOptimistic(shownMonthOf(query.get('from'), today))
  const selectedDay = selectedDayOf(query.get('day'), month, today)
  // A day of false leaves the parameter out. The whole query is rebuilt from the month and the
  // day, so other parameters, such as publication, go with it.
  const show = (from: Date, day: Date | false, replace = false) =>
    startTransition(async () => {
      showMonth(from)
      const place = { from: monthKeyOf(from), ...(day && { day: dayKeyOf(day) }) }
      // Awaited inside the transition, or the optimistic month would fall back to the old address
      // before the new one is there.
      await navigate(`?${createSearchParams(place)}`, { replace, preventScrollReset: true })
    })
  return {
    today,
    month,
    selectedDay,
    // Today's month opens with today selected; another month opens without a day.
    onMonthChange: (next: Date) => show(next, isSameMonth(next, today) && today),
    // Pressing the selected day again drops it from the address, and selectedDayOf then falls back
    // to today in today's month. The month stays, even for a day of a neighbouring month, and the
    // history entry is replaced.
    onDayClick: (day: Date) =>
      show(month, (!selectedDay || dayKeyOf(day) !== dayKeyOf(selectedDay)) && day, true),
  }
}

/** The post of a pressed chip or of the address, in its newest loaded state. */
function useOpenedPublication(publications: readonly LoadedPublication[]) {
  const [query, setQuery] = useSearchParams()
  const [opened, setOpened] = useState<{ publication: LoadedPublication; isOpen: boolean }>()
  // Remembers which linked post was already opened, so that a reload of the data does not reopen a
  // dialog the person has closed.
  const [handledId, setHandledId] = useState<string>()
  const loadedOf = (id: string | null | undefined) => publications.find((other) => other.id === id)
  const open = (publication: LoadedPublication) => setOpened({ publication, isOpen: true })

  const linked = loadedOf(query.get('publication'))
  // Setting state while rendering ends here because the ids agree in the next pass. A linked post
  // opens once its month has loaded; when the link goes, the id is cleared and the same link can
  // open again.
  if (linked?.id !== handledId) {
    setHandledId(linked?.id)
    if (linked) open(linked)
  }
  const close = () => {
    // The post stays in the state with isOpen false, so the dialog remains mounted while it
    // closes. The flush renders this before the address changes.
    flushSync(() => setOpened(opened && { ...opened, isOpen: false }))
    if (!query.has('publication')) return
    setQuery(
      [...query].filter(([name]) => name !== 'publication'),
      { replace: true, preventScrollReset: true },
    )
  }
  // A reload replaces the post by id; if it is no longer among the loaded months, the copy from
  // the time of opening stays.
  const publication = loadedOf(opened?.publication.id) ?? opened?.publication
  return { publication, isOpen: opened?.isOpen === true, open, close }
}
