import type { Treatment } from './treatments.ts'

// The one cost that was ever measured. It is an observation, not a tariff.

interface CostObservation {
  treatment: Treatment
  model: string
  /** Each is the cost of one sample, scaled to an hour. */
  observations: [CostSample, CostSample]
}

interface CostSample {
  usdPerHour: number
  sampleSeconds: number
  shape: 'multipart' | 'json-input-audio'
}

export const MEASURED_ON = '2026-09-18'

export function observedTranscription(): CostObservation {
  return {
    treatment: 'transcription',
    model: 'openai/whisper-large-v3',
    observations: [
      { usdPerHour: 0.027, sampleSeconds: 600, shape: 'multipart' },
      { usdPerHour: 0.09, sampleSeconds: 600, shape: 'json-input-audio' },
    ],
  }
}

/** The sample that was sent in the shape in which recordings really leave. */
export function productionObservation({ observations }: CostObservation): CostSample {
  return observations.find(({ shape }) => shape === 'json-input-audio') ?? observations[1]
}
