namespace Loam.ECS;

static class ViewsAddOn
{
    public static void Initialize()
    {
        WorldUtilities.InitComponentTypeId<ViewComponent>(isBlittable: true);
        WorldStaticCallbacks.onInit += static world => world.AddModule<ViewsModule>();
    }
}
