/*
 * Builds the account page of the settings: the user's details, the choice of a creator type and,
 * where they apply, the credits. The user is read from the session, so a saved creator type
 * reaches the page when the fresh user is put there. While a save is pending, the row shows the
 * choice being saved. A failed save brings up a toast and the row returns to the session's value.
 */
import { useMutation } from '@tanstack/react-query'
import { UserIcon } from 'lucide-react'
import { createElement } from 'react'
import { useTranslation } from 'react-i18next'

import {
  SettingsGroup,
  SettingsGroupHeading,
  SettingsValueRow,
  showToast,
} from '../../design-system/index.ts'
import { useCredits } from '../../features/credits/index.ts'
import { CREATOR_TYPES, type CreatorType, useDomain } from '../../foundation/api/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { CreditsPanel } from '../credits/index.ts'
import {
  CREATOR_TYPE_ICONS,
  creatorTypeKeyOf,
  OptionRow,
  type SettingsPageProps,
  SettingsSectionHeader,
} from '../settings-kit/index.ts'

export function AccountSection({
  isTitleInTopBar,
  onLeave,
}: SettingsPageProps & { onLeave?: () => void }) {
  const { t } = useTranslation()
  const { user } = useUser()
  // Either flag keeps the credits section on the page, so it does not vanish when the credits are
  // unavailable.
  const { isCreditsOn, isUnavailable } = useCredits()
  return (
    <div className="flex flex-col gap-5">
      <SettingsSectionHeader
        title={t('layout:user_menu.account')}
        isTitleInTopBar={isTitleInTopBar}
      />
      <section className="flex flex-col gap-2">
        <SettingsGroupHeading>{t('settings:profile.title')}</SettingsGroupHeading>
        <SettingsGroup>
          <SettingsValueRow label={t('settings:modal.name')} value={user?.username} />
          <SettingsValueRow label={t('settings:modal.email')} value={user?.email} />
          <CreatorTypeRow />
        </SettingsGroup>
      </section>
      {(isCreditsOn || isUnavailable) && (
        <section className="flex flex-col gap-2">
          <SettingsGroupHeading>{t('settings:credits.title')}</SettingsGroupHeading>
          <CreditsPanel onLeave={onLeave} />
        </section>
      )}
    </div>
  )
}

function CreatorTypeRow() {
  const { t } = useTranslation()
  const { user } = useUser()
  const save = useSaveCreatorType()
  const options = CREATOR_TYPES.map((value) => ({
    value,
    label: t(`workspace:home.icp.options.${creatorTypeKeyOf(value)}`),
    icon: createElement(CREATOR_TYPE_ICONS[value]),
  }))
  // save.variables is the type passed to mutate, so a new choice shows at once, before the service
  // has answered.
  return (
    <OptionRow
      icon={<UserIcon />}
      label={t('settings:profile.creator_type')}
      placeholder={t('settings:profile.creator_type_empty')}
      question={t('workspace:home.icp.title')}
      options={options}
      value={save.isPending ? save.variables : user?.preferences?.contentType}
      onSelect={(type) => save.mutate(type)}
    />
  )
}

function useSaveCreatorType() {
  const { t } = useTranslation('settings')
  const { domain } = useDomain()
  const { updateUser } = useUser()
  return useMutation({
    // Two quick choices reach the service in the order in which they were made.
    scope: { id: 'creator-type' },
    // The service is written first and the user read back afterwards, so the session gets what was
    // stored and not what was sent. The save stays pending until the session has been updated,
    // which keeps the row from flashing the old choice in between.
    mutationFn: async (contentType: CreatorType) => {
      const account = domain.getUserContext()
      await account.updatePreferences({ contentType })
      updateUser(await account.fetchMe())
    },
    // There is nothing to roll back, since the session is changed only after both calls have
    // succeeded.
    onError: () => showToast({ status: 'error', title: t('profile.creator_type_save_error') }),
  })
}
