import { useEffect } from 'react';
import { countryApi } from '../core/api/endpoints/countryApi';
import type { ApiResourceState } from '../core/api/resourceStates';
import { useApiResource } from '../core/api/useApiResource';
import { i18n } from '../i18n/i18n';
import { type Country, isCountry } from '../ui/form/country';
import type { AppRequestStateProps, RequestState } from '../ui/state/AppRequestState';

const isCountryList = (data: unknown): data is Country[] =>
  Array.isArray(data) && data.every(isCountry);

/** Whatever is not named here is on its way. */
const WAITING: Partial<Record<ApiResourceState, RequestState>> = {
  error: 'error',
  permission: 'permission',
  empty: 'empty',
};

/** The countries to choose from, never none; until they are there, what to show in their place. */
export function useCountries() {
  const { data, status, errorMessage, request, retry } = useApiResource(countryApi.getCountryList, {
    validate: isCountryList,
  });
  useEffect(() => void request(), [request]);

  const state = WAITING[status] ?? 'loading';
  const waiting: AppRequestStateProps = {
    state,
    message: state === 'empty' ? i18n.t('requestState.countriesEmpty') : errorMessage,
    onRetry: state === 'loading' ? undefined : () => void retry(),
  };
  return { countries: data?.length ? data : null, waiting };
}
