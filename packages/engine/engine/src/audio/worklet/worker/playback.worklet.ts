import { MASTER_TAP_NAME, TRANSPORT_NAME, VOICE_PLAYER_NAME } from '../messages.ts'
import { registerMasterTap } from './master-tap.ts'
import { createTransport } from './transport.ts'
import { registerTransport, registerVoicePlayer } from './voice-player.ts'

/** One transport for all voices of a context: they share this scope. */
const transport = createTransport()

registerVoicePlayer(VOICE_PLAYER_NAME, transport)
registerTransport(TRANSPORT_NAME, transport)
registerMasterTap(MASTER_TAP_NAME)
