%% include shared/ui/input.inc

%% include element.inc

export class Input {
  static create(options = {}) {
    const { name = '', type = 'text', label = '', placeholder = '', value = '', error = '', hint = '' } = options;
    const { required = false, disabled = false, size = 'md', onChange = null } = options;
    const id = name || `input-${Math.random().toString(36).slice(2, 11)}`;
    const wrapper = element('div', 'space-y-1');
    if (label) {
      const caption = wrapper.appendChild(element('label', 'block text-sm font-medium text-gray-700', label));
      caption.htmlFor = id;
      if (required) caption.appendChild(element('span', 'ml-1 text-red-500', '*'));
    }
    const input = wrapper.appendChild(element('input', `${base} ${sizes[size] || sizes.md} ${disabled ? 'bg-gray-100' : ''}`));
    Object.assign(input, { id, name, type, value, placeholder, required, disabled });
    if (onChange) input.addEventListener('input', (event) => onChange(input.value, event));
    if (hint && !error) wrapper.appendChild(element('p', 'text-sm text-gray-500', hint));
    Input.setError(wrapper, error);
    return wrapper;
  }

  /** To remove the message, pass an empty string. */
  static setError(wrapper, error) {
    const { classList } = wrapper.querySelector('input');
    classList.remove(...`${borders.valid} ${borders.invalid}`.split(' '));
    classList.add(...(error ? borders.invalid : borders.valid).split(' '));
    const message = wrapper.querySelector('p.text-red-600');
    if (message) message.remove();
    if (error) wrapper.appendChild(element('p', 'text-sm text-red-600', error));
  }
}
