/// <reference types="expo/types/metro-require" />

import './designFonts';

// Routes come in scripts of their own, when they are opened. Those of every start come with the first script instead:
// each one fetched later would hold up the sign-in screen.
require.context('../../routes', true, /\/(_layout|login)\.tsx$/, 'sync');
