global using Cindermoor.Interop;
global using Hollin;
global using Orrery.App;
// Several of the server's messages and the models that wrap them share a name: Interop.Card is the message.
global using Interop = Cindermoor.Interop;
