import { dialogHistory } from '../design-system/index.ts'

// Before the router, and before the keeper of the address's query, which listens from the moment it
// is loaded: taking a dialog's step for a navigation, it would drop the changes it has yet to write.
dialogHistory()
