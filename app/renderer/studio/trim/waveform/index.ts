export { TrimRuler } from './trim-ruler.tsx'
export { TrimWaveform } from './trim-waveform.tsx'
