global using System.Numerics;
global using Velmoor.Engine.Hosting;
global using Velmoor.Engine.Logging;
global using Velmoor.Engine.Numbers;
