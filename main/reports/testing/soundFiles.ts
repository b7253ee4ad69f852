import {
  type AudioCodec,
  BufferSource,
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  Input,
  MP4,
  Mp4OutputFormat,
  OGG,
  Output,
  type OutputFormat,
  WavOutputFormat,
  WAVE,
  WEBM,
  WebMOutputFormat,
} from 'mediabunny'

// Recordings as people bring them. Their packets have the right form, bear a number, and hold no sound.

interface Kind {
  codec: AudioCodec
  format: () => OutputFormat
  config: { codec: string; sampleRate: number; description?: Uint8Array }
  /** How long a packet lasts. */
  seconds: number
  /** How each packet begins. */
  head: number
}

const KINDS = {
  /** Written by a browser while it records. */
  webm: {
    codec: 'opus',
    format: () => new WebMOutputFormat({ appendOnly: true }),
    config: {
      codec: 'opus',
      sampleRate: 48_000,
      description: Buffer.from('4f707573486561640101000080bb0000000000', 'hex'),
    },
    seconds: 0.06,
    head: 0x18,
  },
  /** A phone's, with its index at the end. */
  m4a: {
    codec: 'aac',
    format: () => new Mp4OutputFormat({ fastStart: false }),
    config: { codec: 'mp4a.40.2', sampleRate: 8000, description: Buffer.from('1588', 'hex') },
    seconds: 0.128,
    head: 0,
  },
  /** A dictaphone's. */
  wav: {
    codec: 'pcm-u8',
    format: () => new WavOutputFormat(),
    config: { codec: 'pcm-u8', sampleRate: 8000 },
    seconds: 0.25,
    head: 0,
  },
} satisfies Record<string, Kind>

/** A recording that lasts so many seconds. `clock` says when the packet of each second claims to be heard. */
export async function recorded(
  name: keyof typeof KINDS,
  seconds: number,
  { bytes = 40, clock = (second: number) => second } = {},
): Promise<Buffer> {
  const { codec, format, config, ...kind }: Kind = KINDS[name]
  const [target, sound] = [new BufferTarget(), new EncodedAudioPacketSource(codec)]
  const output = new Output({ format: format(), target })
  output.addAudioTrack(sound)
  await output.start()
  const decoderConfig = { ...config, numberOfChannels: 1 }
  const length = codec === 'pcm-u8' ? kind.seconds * config.sampleRate : bytes
  for (let number = 0; number * kind.seconds < seconds; number++) {
    const data = Buffer.alloc(length, kind.head)
    data.writeUInt32BE(number, 1)
    const packet = new EncodedPacket(data, 'key', clock(number * kind.seconds), kind.seconds)
    await sound.add(packet, { decoderConfig })
  }
  await output.finalize()
  return Buffer.from(target.buffer!)
}

/** All that can be heard in a recording, and for how long. */
export async function heardIn(bytes: Uint8Array): Promise<{ sound: Buffer; seconds: number }> {
  const input = new Input({ source: new BufferSource(bytes), formats: [OGG, MP4, WAVE, WEBM] })
  const packets = new EncodedPacketSink((await input.getPrimaryAudioTrack())!).packets()
  const sound: Uint8Array[] = []
  for await (const { data } of packets) sound.push(data)
  return { sound: Buffer.concat(sound), seconds: await input.computeDuration() }
}
