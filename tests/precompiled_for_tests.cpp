// For the precompiled header alone, which belongs to some library.
