global using Loam.ECS;
global using Orrery.Common;
global using Orrery.Gameplay.Common.Components;
global using Orrery.Gameplay.Common.Utils;
global using Orrery.Gameplay.Components;
global using Orrery.Gameplay.Features.Gameplay.Core.Players.Components;
global using Orrery.Gameplay.Features.Gameplay.Core.Units.Components;
global using Loam.ECS.Transform;
