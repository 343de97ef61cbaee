# Usage: FILE. Checks the script's syntax with Ruby and finds missing gems, without running the script.
require 'rbconfig'
require 'ripper'

file = ARGV.first
exit false unless system(RbConfig.ruby, '-c', file)

# Returns whether the feature is on the load path, in a gem, or built into Ruby.
def found?(name)
  $LOAD_PATH.resolve_feature_path(name) || Gem::Specification.find_by_path(name) ||
    $LOADED_FEATURES.any? { |feature| feature.start_with?("#{name}.") }
end

# Only looks at code that always runs, outside of conditions, methods, and exception handlers.
Ripper.sexp(File.read(file))[1].each do |statement|
  case statement
  in [:command, [_, 'require', [line, _]], [_, [[_, [_, [:@tstring_content, name, _]]]], _]]
  in [:method_add_arg, [:fcall, [_, 'require', [line, _]]], [_, [_, [[_, [_, [:@tstring_content, name, _]]]], _]]]
  else next
  end
  break if name == 'bundler/inline' # the script installs its gems itself
  next if found?(name.delete_suffix('.rb'))

  puts "#{file}:#{line}: error: " + (name.start_with?('.', '/') ? "cannot load #{name}" : "install the #{name} gem")
  exit false
end
