# `cmake --install` gives one folder that runs wherever it is moved: the host program, and the module
# with its resources, fonts and the sample catalogue.
set(module plugins/kavel)
set(catalogue ${module}/modules/common_dreul/data/db)

set_target_properties(kavel-host PROPERTIES INSTALL_RPATH "$ORIGIN")
set_target_properties(kavel PROPERTIES INSTALL_RPATH "$ORIGIN/../..")
install(TARGETS kavel-host host DESTINATION .)
install(TARGETS kavel DESTINATION ${module})

install(DIRECTORY res/description res/icons ${CMAKE_BINARY_DIR}/${module}/res/fonts
        DESTINATION ${module}/res PATTERN svg EXCLUDE)
# The module tells a plain catalogue from an enciphered one by its content, not by this name.
install(FILES ${CMAKE_BINARY_DIR}/data/db/projectors.db DESTINATION ${catalogue}
        RENAME projectors.db.enc)
install(FILES ${CMAKE_BINARY_DIR}/data/db/projectors.manifest DESTINATION ${catalogue})
