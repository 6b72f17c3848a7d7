const TYPEWRITER_SOUND_MIN_INTERVAL_MS = 30;
/** Seconds. */
const NOISE_DURATION = 0.04;

// One of each serves every click for as long as the page lives.
let typewriterAudioCtx: AudioContext | undefined;
let typewriterNoiseBuffer: AudioBuffer | undefined;
let lastTypewriterSoundAt = Number.NEGATIVE_INFINITY;

/** The click of a typewriter's key: a short noise over a dull knock, a little different each time. */
export function playTypewriterClack(): void {
  const now = performance.now();
  if (now - lastTypewriterSoundAt < TYPEWRITER_SOUND_MIN_INTERVAL_MS) return;
  lastTypewriterSoundAt = now;
  try {
    typewriterAudioCtx ??= new AudioContext();
    const context = typewriterAudioCtx;
    if (context.state !== "suspended") playClack(context);
    else context.resume().then(() => playClack(context), ignoreFailure);
  } catch {
    // A computer without sound is no reason to stop the author from typing.
  }
}

function ignoreFailure(): void {}

function playClack(context: AudioContext): void {
  const start = context.currentTime;
  const master = new GainNode(context, { gain: 0.18 });
  master.connect(context.destination);

  typewriterNoiseBuffer ??= createNoise(context);
  const noise = new AudioBufferSourceNode(context, { buffer: typewriterNoiseBuffer });
  const frequency = 2200 + Math.random() * 800;
  noise
    .connect(new BiquadFilterNode(context, { type: "bandpass", frequency, Q: 1.2 }))
    .connect(master);
  noise.start(start);

  const knock = new OscillatorNode(context, { frequency: 160 + Math.random() * 40 });
  const fading = new GainNode(context);
  fading.gain.setValueAtTime(0.25, start);
  fading.gain.exponentialRampToValueAtTime(0.001, start + 0.05);
  knock.connect(fading).connect(master);
  knock.start(start);
  knock.stop(start + 0.06);
}

/** A noise that dies away. */
function createNoise({ sampleRate }: AudioContext): AudioBuffer {
  const length = Math.floor(sampleRate * NOISE_DURATION);
  const samples = Float32Array.from(
    { length },
    (_, index) => (Math.random() * 2 - 1) * Math.exp(-index / (0.25 * length)),
  );
  const buffer = new AudioBuffer({ length, sampleRate });
  buffer.copyToChannel(samples, 0);
  return buffer;
}
