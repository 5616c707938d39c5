import type { ServerFunction } from '@/backend/functions/types';

export const SERVER_FUNCTIONS: Record<string, ServerFunction> = {};
