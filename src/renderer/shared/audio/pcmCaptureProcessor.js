// Runs on the audio rendering thread, which reuses its buffers: each block is copied before it leaves.
class PcmCaptureProcessor extends AudioWorkletProcessor {
  process(inputs) {
    const samples = inputs[0]?.[0];
    if (samples) this.port.postMessage(samples.slice());
    return true;
  }
}

registerProcessor('pcm-capture-processor', PcmCaptureProcessor);
