// The runtime of the bundler wants to be first; the fonts start to load before the rest is read.
import '@expo/metro-runtime';
import './firstScreens';
import 'expo-router/entry';
