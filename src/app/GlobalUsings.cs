global using Cindermoor.Interop;
global using Hollin;
