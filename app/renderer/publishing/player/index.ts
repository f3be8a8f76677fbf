export { PublicationPlayer } from './publication-player.tsx'
