import { SOCIAL_NETWORK_NAMES } from '../../features/connections/index.ts'
import { getI18n } from '../../foundation/locale/index.ts'
import { networkOf, type PublishTarget } from './publish-target.ts'

export function doneTextsOf(isScheduled: boolean, target: PublishTarget) {
  const { t } = getI18n()
  const name = isScheduled ? 'scheduled' : 'done'
  return {
    title: t(`editor:export_form.social_${name}_title`),
    description: t(`editor:export_form.social_${name}_subtitle`, {
      platform: SOCIAL_NETWORK_NAMES[networkOf(target)],
    }),
  }
}
