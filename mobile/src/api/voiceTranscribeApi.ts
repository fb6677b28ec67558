import { apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';

export type VoiceRecording = { audioBase64: string; mimeType: string; locale?: string };

export type VoiceTranscribeJob = {
  /** "done", "failed", or anything else while it runs. */
  status?: string | null;
  text?: string | null;
  error?: string | null;
};

/** Short recordings return their text at once, long ones a job to poll. */
type TranscribeResponse = { text?: string | null; mode?: string | null; jobId?: string | null };

const POLL_EVERY_MS = 1500;
const POLL_FOR_MS = 240_000;

/** The text is empty when a recording that was transcribed at once held no speech. */
export async function transcribeVoice({ audioBase64, mimeType, locale = 'ru-RU' }: VoiceRecording) {
  const { text, mode, jobId } = await apiRequest<TranscribeResponse>(
    '/ai/voice/transcribe',
    'POST',
    {
      audioBase64,
      mimeType,
      locale,
    },
  );
  if (mode === 'async' && jobId) return { text: await pollVoiceTranscribeJob(jobId) };
  return { text: text?.trim() ?? '' };
}

async function pollVoiceTranscribeJob(jobId: string): Promise<string> {
  const startedAt = Date.now();
  while (Date.now() - startedAt < POLL_FOR_MS) {
    const job = await apiRequest<VoiceTranscribeJob>(
      path`/ai/voice/transcribe/jobs/${jobId}`,
      'GET',
    );
    if (job.status === 'done') {
      const text = job.text?.trim();
      if (text) return text;
      throw new Error('Не удалось распознать речь.');
    }
    if (job.status === 'failed') throw new Error(job.error || 'Ошибка распознавания.');
    await new Promise((resolve) => setTimeout(resolve, POLL_EVERY_MS));
  }
  throw new Error('Распознавание занимает слишком много времени. Попробуйте короче запись.');
}
