# What a build of our own is made with. A publisher overrides these on the command line (-DNAME=value).

set(QUIB_VERSION "1.0.0" CACHE STRING "Version of the application, two to four numbers")
