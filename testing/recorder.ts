// Small films and sounds, recorded in a page by the browser itself.

export interface Recorder {
  /** Records a moment of a canvas of that size, or without one of a tone, as WebM. */
  record(width?: number, height?: number): Promise<Blob>
}

/** A page script: `page.addScriptTag({ content: recorder })` makes `record` a global. */
export const recorder = `
  function soundStream() {
    const sound = new AudioContext()
    const speaker = sound.createMediaStreamDestination()
    const tone = new OscillatorNode(sound)
    tone.connect(speaker)
    tone.start()
    return speaker.stream
  }
  async function record(width, height) {
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const context = canvas.getContext('2d')
    const stream = width ? canvas.captureStream(30) : soundStream()
    const type = width ? 'video/webm' : 'audio/webm'
    const recording = new MediaRecorder(stream, { mimeType: type })
    const parts = []
    const paint = setInterval(() => width && context.fillRect(0, 0, width, height), 20)
    // A busy machine needs a while for the first frame.
    await new Promise(resolve => {
      recording.ondataavailable = ({ data }) => { if (data.size && parts.push(data) > 1) resolve() }
      recording.start(200)
    })
    clearInterval(paint)
    await new Promise(resolve => { recording.onstop = resolve; recording.stop() })
    return new Blob(parts, { type })
  }`
