# Where everything is built at once, some two dozen files are compiled as one: what they include and
# instantiate is then compiled once for all of them, not for each.

option(RUXI_UNITY "Compile files in batches" OFF)

# Where in the alphabetical order of a target's files a new batch begins. So a new file joins the batch
# of its folder, and moves no other.
set(batches_ruxi_app car/race connect scenes ui/scene_mini_game ui/scene_monitor ui/scene_webview)
set(batches_ruxi_devtools recorder trials)
set(batches_ruxi_engine display draw files link physics sound)
set(batches_ruxi_levels destruction games runtime)
set(batches_ruxi_lib link start ui)
set(batches_ruxi_spare game skeletons)
set(batches_ruxi_strokes records records/stroke)
set(batches_test_app app/mo)

function(ruxi_batches target)
  get_target_property(sources ${target} SOURCES)
  foreach(source ${sources})
    cmake_path(ABSOLUTE_PATH source)
    file(RELATIVE_PATH path ${CMAKE_CURRENT_SOURCE_DIR} ${source})
    set(batch first)
    foreach(begin ${batches_${target}})
      if(path STRGREATER begin)
        string(MAKE_C_IDENTIFIER ${begin} batch)
      endif()
    endforeach()
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${batch})
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  # In a batch GCC takes each source for a header, where a file's own types would be a fault.
  target_compile_options(${target} PRIVATE -Wno-subobject-linkage)
endfunction()
