/** What decoders are asked to favour. */
export type VideoDecoding = 'latency' | 'throughput'
