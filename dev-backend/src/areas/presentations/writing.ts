import { randomUUID } from 'node:crypto';
import type { PresentationSlideBody } from '@/api/presentationsApi';
import type { Presentation, Slide, Structure } from './records';

// The scripted AI.

export function writeStructure({ title, brief }: Pick<Presentation, 'title' | 'brief'>): Structure {
  const outline = [
    ['cover', title, brief?.audience || 'Коротко о главном'],
    ['text', 'Задача', brief?.taskDescription || 'С чего мы начинаем и почему это важно сейчас.'],
    ['bullets', 'Наше решение', 'Один ответственный ведёт проект от замера до сдачи.'],
    ['kpi', 'Цифры проекта', 'Срок и бюджет закреплены в договоре.'],
    ['text', 'Следующий шаг', brief?.goal || 'Согласовать смету и дату старта.'],
  ] as const;
  return {
    slides: outline.map(([layoutHint, slideTitle, mainIdea], index) => ({
      id: randomUUID(),
      order: index + 1,
      title: slideTitle,
      mainIdea,
      layoutHint,
    })),
    conflicts: [
      {
        id: randomUUID(),
        metricLabel: 'Срок работ',
        chosenValue: null,
        options: [
          { value: '8 недель', sourceLabel: 'бриф' },
          { value: '10 недель', sourceLabel: 'материалы' },
        ],
      },
    ],
  };
}

export function writeSlides({ slides, conflicts }: Structure): Slide[] {
  const extras: Record<string, PresentationSlideBody> = {
    bullets: { bullets: ['Смета за три дня', 'Работы по графику', 'Фотоотчёт каждую пятницу'] },
    kpi: {
      kpis: [
        { label: 'Срок работ', value: conflicts[0]?.chosenValue ?? '8 недель' },
        { label: 'Гарантия', value: '2 года' },
      ],
    },
  };
  return slides.map(({ id, title, mainIdea, layoutHint }, index) => {
    const layout = String(layoutHint ?? 'text');
    const body =
      layout === 'cover' ? { subtitle: mainIdea } : { text: mainIdea, ...extras[layout] };
    return { id, order: index + 1, title, layout, body, previous: null };
  });
}

export function rewriteSlide({ body }: Slide, command: 'shorten' | 'regenerate') {
  const field = body.subtitle ? 'subtitle' : 'text';
  const text = body[field] ?? '';
  const words = text.split(' ');
  const shorter = words.slice(0, Math.ceil(words.length / 2)).join(' ');
  return { ...body, [field]: command === 'shorten' ? shorter : `Главное: ${text}` };
}
